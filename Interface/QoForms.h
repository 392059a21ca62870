// The host's forms, on which a plug-in's dialogs run. The plug-in opens a form by its name, reads and changes its
// objects by theirs, and has the host run it step by step:
//
//     kQoOpenForm, then kQoShowForm; kQoRunForm until it says that the form should close; kQoCloseForm, kQoDisposeForm
//
// These services are called through the entries of QoHost.h, with its blocks. Every one takes the form in `param1`, and
// those of an object its name in `objectName` (QoCallEx) or `name2` (QoCall). Names are the same in either case.
//
// What happens to objects whose names begin with "+" is the host's own matter.
//
// An object has a number, a text, or both. The number of a check box or radio button is 0, 1 or 2 for mixed; that of a
// list or pop-up menu is the chosen item, from 1, and 0 for none; that of tabs is the page; that of a field is what was
// typed there. Item 0 of a list that can be typed in is its text.
#pragma once

#include "Interface/QoHost.h"

using QoForm = int32_t;

// Services of QoCallEx for forms and their objects.
enum QoFormSelector : int16_t {
    kQoOpenForm = -449,        // name -> param1: the form; fails when there is none of that name. flag1: somebody could
                               //    answer it
    kQoSetFormOwner = -258,    // pointer: the dialog
    kQoGetFormOwner = -259,    // -> pointer
    kQoShowForm = -201,        // pointer: QoFormWindow; fails when nobody could answer the dialog
    kQoSetParentWindow = -408, // param2: a platform::WindowRef. flag1: false before the form shows, which then lies
                               //    over that window; true after its run, when the user goes on there
    kQoGetFormWindow = -262,   // -> param2: its platform::WindowRef
    kQoRunForm = -203,         // pointer: QoFormStep -> filled, when the user has done something
    kQoAcceptForm = -425,      // the form closes as if its user had accepted it
    kQoCloseForm = -363,
    kQoHideForm = -448, // in place of closing it: when it shows again, it is as it was
    kQoDisposeForm = -202,
    kQoGetFormPage = -234, // -> param2: the page of its tabs that shows
    kQoSetFormPage = -233, // param2

    // Around changes. What they do to the form shows when they end.
    kQoBeginObjectAccess = -226,
    kQoEndObjectAccess = -227,

    kQoGetObjectLong = -207,      // -> param2
    kQoSetObjectLong = -208,      // param2
    kQoGetObjectReal = -209,      // -> real
    kQoSetObjectReal = -210,      // real
    kQoSetObjectMinimum = -252,   // real: a field takes nothing less
    kQoSetObjectMaximum = -253,   // real
    kQoSetObjectEnabled = -204,   // flag1
    kQoSetObjectEnterable = -251, // flag1: false for a field that only shows its text
    kQoSetObjectVisible = -337,   // flag1
    kQoSetObjectMixed = -260,     // flag1: a check box can be mixed, too
    kQoSetObjectFormat = -330,    // name: how a field writes its number, such as "###0.0 cm"
    kQoGetObjectRect = -222,      // pointer: QoRect -> filled, in the form's window
    kQoSetObjectPicture = -213,   // handle: PICT data, which stay the caller's; 0 for none
    kQoRedrawObject = -341,
    kQoInstallUserObject = -221, // pointer: QoUserObject: what the form's area shows

    kQoCountListItems = -242,   // -> param2
    kQoDeleteListItems = -243,  // param2: the first; param3: how many
    kQoInsertListReal = -328,   // param2: before which item, beyond the last to append; real, in the object's format
    kQoSetListItemColor = -334, // param2: the item; param3: a colour shown beside it, red in the lowest byte
    kQoFillListFromResource = -223, // param2: resource type; param3: its number
    kQoFillListWithTables = -224,   // flag1: as users see them

    // Objects in which a field of the host's tables is chosen.
    kQoSetUpFieldChooser = -235,
    kQoReleaseFieldChooser = -236,
    kQoSelectField = -263,    // table; field
    kQoGetChosenField = -238, // -> table; field
};

// Services of QoCall: those with longer texts.
enum QoFormTextSelector : int16_t {
    kQoGetObjectText = -309,  // -> textValue: a new text
    kQoSetObjectText = -308,  // textValue
    kQoSetObjectTitle = -340, // textValue: what a button or label says
    kQoClearList = -331,
    kQoSetListItem = -332, // param2: the item, one beyond the last to append; textValue
    kQoGetListItem = -333, // param2 -> textValue: a new text
};

struct QoFormWindow {
    QoRect bounds;      // all 0: in the middle of the screen, as large as the form needs
    bool closes = true; // its frame has a close box
    bool grows = false;
};

// What happens to an object while the form runs, beside what a step tells.
enum QoFormEvent : uint16_t {
    kQoDoubleClicked = 13,
    kQoValueChanged = 20, // by the user
};

struct QoFormStep {
    void (*happened)(QoForm form, const char16_t* object, QoFormEvent event) = nullptr; // called during the step

    char16_t object[256] = {}; // that the user has changed or pressed; empty for none
    int32_t page = 0;          // that shows
    bool closes = false;       // the user wants to close the form...
    bool cancelled = false;    // ...without what it asks for
};

// Stands behind an area on a form, which gets the events of QoAreaEvent, from kQoInitArea to kQoCloseArea.
struct QoUserObject {
    void (*handle)(QoForm form, QoAreaBlock& block) = nullptr;
};
