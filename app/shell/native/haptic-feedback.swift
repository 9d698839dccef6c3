// Makes the trackpad tick for each line "selection" on standard input, until the input ends. With
// --displays, prints the sizes of the displays' notches instead.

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
  // The notch lies between the two parts of the menu bar.
  if height > 0, let left = screen.auxiliaryTopLeftArea, let right = screen.auxiliaryTopRightArea {
    width = Double(right.minX - left.maxX)
  }
  return DisplayLayout(id: number?.intValue ?? 0, notchWidth: width, notchHeight: height)
}

// The helper has no icon and no menu bar, and never takes the focus.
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
