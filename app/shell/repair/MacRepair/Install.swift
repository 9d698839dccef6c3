import Foundation

private let files = FileManager.default
private let backupPrefix = ".TAVRIN-before-repair-"

/// The result of an installation, which the application reads at its next start.
struct Outcome: Encodable {
  var status: String
  var version: String?
  var backup: String?
  var payloadDirectory: String?
  var error: String?

  func encoded() throws -> Data {
    let encoder = JSONEncoder()
    encoder.outputFormatting = [.sortedKeys, .withoutEscapingSlashes]
    return try encoder.encode(self)
  }

  func write(to journal: URL) throws {
    try encoded().write(to: journal, options: .atomic)
  }
}

/// Builds the new application beside the installed one and exchanges the two. If anything fails
/// before that, the installed one stays as it is.
func install(_ path: String, payload folder: URL? = nil, journal: URL? = nil) throws -> Outcome {
  let repair = try loadPackage(from: folder, for: URL(fileURLWithPath: path))
  let manifest = repair.manifest
  let app = try findApplication(path)
  try requireClosed(app)
  if matches(app, manifest.target) {
    return Outcome(
      status: "already-current", version: manifest.version, payloadDirectory: folder?.path)
  }
  try verify(app, manifest.base)

  let staging = app.deletingLastPathComponent()
    .appendingPathComponent("\(backupPrefix)\(UUID().uuidString).app")
  var isInPlace = false
  defer { if !isInPlace { try? files.removeItem(at: staging) } }
  try files.copyItem(at: app, to: staging)
  for file in manifest.files {
    try rebuild(file, from: app, in: staging, repair)
  }
  try verify(staging, manifest.target)
  try verifySignature(staging)

  // All of this took time, in which somebody may have changed or opened the application.
  try verify(app, manifest.base)
  try requireClosed(app)
  if let journal {
    try Outcome(status: "prepared", backup: staging.path, payloadDirectory: folder?.path)
      .write(to: journal)
  }
  try exchange(app, staging)
  isInPlace = true
  return Outcome(
    status: "installed", version: manifest.version, backup: staging.path,
    payloadDirectory: folder?.path)
}

func restore(_ path: String, from backupPath: String, payload folder: URL? = nil) throws -> Outcome {
  let backup = URL(fileURLWithPath: backupPath).resolvingSymlinksInPath()
  let manifest = try loadPackage(from: folder, for: backup).manifest
  let app = try findApplication(path)
  try requireClosed(app)
  guard backup.deletingLastPathComponent().path == app.deletingLastPathComponent().path,
    backup.lastPathComponent.hasPrefix(backupPrefix)
  else { throw RepairError("Invalid backup location") }
  try verify(app, manifest.target)
  try verify(backup, manifest.base)
  try verifySignature(backup)
  try requireClosed(app)
  try exchange(app, backup)
  return Outcome(
    status: "restored", version: manifest.version, backup: backup.path,
    payloadDirectory: folder?.path)
}

private func findApplication(_ path: String) throws -> URL {
  let app = URL(fileURLWithPath: path).resolvingSymlinksInPath().standardizedFileURL
  guard app.pathExtension == "app" else {
    throw RepairError("Choose the installed Tavrin application")
  }
  return app
}

private func rebuild(
  _ file: ChangedFile, from app: URL, in staging: URL, _ repair: Package
) throws {
  let path = try checkedPath(file.path)
  let manifest = repair.manifest
  guard let target = manifest.target.first(where: { $0.path == path }), let size = target.size else {
    throw RepairError("Invalid repair entry")
  }
  guard file.mode == nil || file.mode == 0o644 || file.mode == 0o755 else {
    throw RepairError("Invalid file mode")
  }
  let base = manifest.base.first { $0.path == path }
  let old = try base.map { _ in
    try FileHandle(forReadingFrom: app.appendingPathComponent(path))
  }
  let patch = try FileHandle(forReadingFrom: repair.data)
  defer {
    try? old?.close()
    try? patch.close()
  }

  let destination = staging.appendingPathComponent(path)
  let temporary = destination.appendingPathExtension("repair-temp")
  try files.createDirectory(
    at: destination.deletingLastPathComponent(), withIntermediateDirectories: true)
  guard files.createFile(atPath: temporary.path, contents: nil) else {
    throw RepairError("Cannot create repaired file")
  }
  let output = try FileHandle(forWritingTo: temporary)
  defer { try? output.close() }
  var written = 0
  for block in file.ops {
    let isOld = block.source == "old"
    guard isOld || block.source == "patch" else { throw RepairError("Invalid block source") }
    guard let source = isOld ? old : patch else { throw RepairError("Missing old block source") }
    let bound = isOld ? base?.size ?? 0 : manifest.payloadSize
    guard block.offset >= 0, block.length > 0, block.offset <= bound,
      block.length <= bound - block.offset, block.length <= size - written
    else { throw RepairError("Invalid block range") }
    try copy(block, from: source, to: output)
    written += block.length
  }
  try output.synchronize()
  guard written == size, try sha256(of: temporary) == target.sha256 else {
    throw RepairError("Reconstructed file mismatch")
  }

  let replaced = try? files.attributesOfItem(atPath: destination.path)
  if replaced != nil { try files.removeItem(at: destination) }
  try files.moveItem(at: temporary, to: destination)
  let mode = file.mode ?? replaced?[.posixPermissions] as? Int ?? 0o644
  try files.setAttributes([.posixPermissions: mode], ofItemAtPath: destination.path)
}

private func copy(_ block: BlockCopy, from source: FileHandle, to output: FileHandle) throws {
  try source.seek(toOffset: UInt64(block.offset))
  var rest = block.length
  while rest > 0 {
    try autoreleasepool {
      let piece = try source.read(upToCount: min(rest, pieceSize)) ?? Data()
      guard !piece.isEmpty else { throw RepairError("Incomplete repair block") }
      try output.write(contentsOf: piece)
      rest -= piece.count
    }
  }
}
