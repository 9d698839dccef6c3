import Foundation

// The only program that changes the installed application. The application starts a copy of it and
// quits. Without a command, it is a repair tool with windows of its own.

private let given = Array(CommandLine.arguments.dropFirst())
private let signedModes = [
  "--validate-delta", "--validate-rollback", "--apply-delta", "--restore-delta", "--handoff",
  "--rollback-handoff",
]

do {
  if given.count >= 2, signedModes.contains(given[0]) {
    try runSigned(mode: given[0], app: given[1])
  } else if given.count >= 2, given[0] == "--apply" {
    try show(install(given[1]))
  } else if given.count >= 2, given[0] == "--restore" {
    guard given.count == 3 else { throw RepairError("A backup is required") }
    try show(restore(given[1], from: given[2]))
  } else {
    showRepairTool(given)
  }
} catch {
  FileHandle.standardError.write(Data("\(error.localizedDescription)\n".utf8))
  exit(1)
}

private func show(_ outcome: Outcome) throws {
  print(String(decoding: try outcome.encoded(), as: UTF8.self))
}

private func runSigned(mode: String, app: String) throws {
  guard let place = given.firstIndex(of: "--payload-dir"), place + 1 < given.count else {
    throw RepairError("Signed payload is required")
  }
  let payload = URL(fileURLWithPath: given[place + 1])
  switch mode {
  case "--validate-delta":
    let manifest = try loadPackage(from: payload, for: nil).manifest
    try verify(URL(fileURLWithPath: app), manifest.base)
    try show(Outcome(status: "validated"))
  case "--validate-rollback":
    let manifest = try loadPackage(from: payload, for: nil).manifest
    guard given.count >= 5 else { throw RepairError("Missing backup") }
    try verify(URL(fileURLWithPath: app), manifest.target)
    try verify(URL(fileURLWithPath: given[2]), manifest.base)
    try show(Outcome(status: "validated"))
  case "--apply-delta":
    try show(install(app, payload: payload))
  case "--restore-delta":
    guard given.count >= 5 else { throw RepairError("A backup is required") }
    try show(restore(app, from: given[2], payload: payload))
  default:
    guard given.count >= 6 else { throw RepairError("Invalid handoff") }
    try takeOver(app, payload, isRollback: mode == "--rollback-handoff")
  }
}

/// Waits until the application has quit, installs or undoes a repair, writes the result into the
/// journal and opens the application again.
private func takeOver(_ app: String, _ payload: URL, isRollback: Bool) throws {
  let journal = URL(fileURLWithPath: given[3])
  defer { _ = try? run("/usr/bin/open", "-n", app) }
  do {
    try waitForEnd(of: given[2])
    let outcome =
      try isRollback
      ? restore(app, from: given[4], payload: payload)
      : install(app, payload: payload, journal: journal)
    try outcome.write(to: journal)
  } catch {
    // An existing journal may hold the only note on how to undo the repair.
    if !FileManager.default.fileExists(atPath: journal.path) {
      try? Outcome(status: "failed", error: error.localizedDescription).write(to: journal)
    }
    throw error
  }
}

private func waitForEnd(of process: String) throws {
  guard let process = pid_t(process), process > 1 else { throw RepairError("Invalid parent process") }
  for _ in 0..<1200 {
    if !isRunning(process) { return }
    usleep(100_000)
  }
  throw RepairError("Application did not quit; update was not installed")
}
