/*
 * Draws named icons and picks the one for a kind of tab stop. An icon is made at the first use of
 * its name and kept in a map, so later draws only move it.
 */
#include "view/xVergoRulerIcons.h"

#include "graphics/VPainter.h"
#include "text/xVergoTabs.h"

void xVergoRulerIcons::Draw(oldpack::VPainter& ioPainter, const char* inName, double inX, int32_t inY) {
    oldpack::VIcon& icon = fIcons.try_emplace(inName, inName).first->second;
    icon.SetPosition(int32_t(inX), inY);
    ioPainter.DrawIcon(icon, oldpack::kPlainIcon);
}

void xVergoRulerIcons::DrawTab(oldpack::VPainter& ioPainter, uint8_t inKind, bool inIsGrey, double inX, int32_t inY) {
    // In the order of the kinds from kLeft to kBar, as the kind is the index; the second name of a
    // pair is the grey one. Other kinds draw nothing.
    static constexpr const char* kNames[][2] = {{"LeftTabulation", "LeftTabulationGrayed"},
                                                {"CenteredTabulation", "CenteredTabulationGrayed"},
                                                {"RightTabulation", "RightTabulationGrayed"},
                                                {"DecimalTabulation", "DecimalTabulationGrayed"},
                                                {"BarTabulation", "BarTabulationGrayed"}};
    if (inKind >= xVergoTab::kLeft && inKind <= xVergoTab::kBar)
        Draw(ioPainter, kNames[inKind - xVergoTab::kLeft][inIsGrey], inX, inY);
}
