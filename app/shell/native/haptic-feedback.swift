// Ticks on the trackpad for each line "selection" on its standard input, until that ends. With
// --displays it prints where the displays have their notches instead.

import AppKit

struct DisplayLayout: Encodable {
  let id: Int
  let notchWidth: Double
  let notchHeight: Double
}

func readLayout(of screen: NSScreen) -> DisplayLayout {
  let number = screen.deviceDescription[NSDeviceDescriptionKey("NSScreenNumber")] as? NSNumber
  let height = Double(screen.safeAreaInsets.top)
  var width = 200.0
  // The menu bar goes on at both sides of the notch.
  if height > 0, let left = screen.auxiliaryTopLeftArea, let right = screen.auxiliaryTopRightArea {
    width = Double(right.minX - left.maxX)
  }
  return DisplayLayout(id: number?.intValue ?? 0, notchWidth: width, notchHeight: height)
}

// Neither an icon nor a menu bar, and nobody's focus.
NSApplication.shared.setActivationPolicy(.prohibited)

if CommandLine.arguments.contains("--displays") {
  if let layouts = try? JSONEncoder().encode(NSScreen.screens.map(readLayout)) {
    print(String(decoding: layouts, as: UTF8.self))
  }
  exit(0)
}

while let line = readLine() {
  if line == "selection" {
    NSHapticFeedbackManager.defaultPerformer.perform(.alignment, performanceTime: .now)
  }
}
