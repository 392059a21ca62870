# The commands of everyday work. Each prepares the machine first, so that a fresh clone needs nothing else.

# All cores; fewer with make test JOBS=4.
JOBS ?= $(shell nproc)

.PHONY: build test bench run install gallery packages format clean

build: packages
	cmake --preset release
	cmake --build --preset release --parallel $(JOBS)

test: packages
	cmake --preset checked
	cmake --build --preset checked --parallel $(JOBS)
	ctest --preset checked --parallel $(JOBS)

bench: build
	cmake --build --preset release --parallel $(JOBS) --target vergo-bench
	build/vergo-bench --benchmark_out=build/bench.json --benchmark_out_format=json

run: build
	build/qohost Examples/hello.lua
	build/qohost Examples/letters.lua build/letters.pdf
	@[ -z "$$DISPLAY$$WAYLAND_DISPLAY" ] || build/qohost --window Examples/write.lua

# What runs, for all users. It needs nothing of this folder.
PREFIX ?= /usr/local
to = $(DESTDIR)$(PREFIX)/lib/vergo
install: build
	install -d "$(to)/Forms" "$(DESTDIR)$(PREFIX)/bin"
	install -s build/qohost build/vergo-clipboard build/*.so "$(to)"
	install -m 644 build/*.rsrc "$(to)"
	install -m 644 build/Forms/* "$(to)/Forms"
	ln -sf ../lib/vergo/qohost "$(DESTDIR)$(PREFIX)/bin/qohost"
	-@chown -R --reference=Makefile build # what root has built here is its owner's

# What the library draws, as images and as a PDF file, and the dialogs at work.
gallery: build
	cmake --build --preset release --parallel $(JOBS) --target vergo-gallery
	build/vergo-gallery build/gallery
	mkdir -p build/gallery/dialogs
	build/qohost Examples/gallery/dialogs.lua build/gallery/dialogs
	rm -rf build/gallery/settings
	XDG_CONFIG_HOME="$(CURDIR)/build/gallery/settings" build/qohost Examples/gallery/bars.lua build/gallery

packages:
	@./packages.sh

format:
	git ls-files '*.h' '*.cpp' | xargs clang-format -i

clean:
	rm -rf build
