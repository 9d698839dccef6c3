import AppKit
import CryptoKit

private let files = FileManager.default
let pieceSize = 1 << 20

/// A path of a listing, which must not lead out of the application.
func checkedPath(_ path: String) throws -> String {
  let parts = path.components(separatedBy: "/")
  let isInside = !parts.contains { ["", ".", ".."].contains($0) }
  guard path.hasPrefix("Contents/"), isInside else { throw RepairError("Invalid bundle path") }
  return path
}

/// Throws unless the application has exactly these files and links.
func verify(_ bundle: URL, _ listing: [Entry]) throws {
  let paths = try Set(listing.map { try checkedPath($0.path) })
  guard try listPaths(bundle) == paths else {
    throw RepairError(
      "此程序与修复包不匹配，未做修改。请使用完整安装包。",
      "This app does not match the repair package. Nothing was changed; use the full installer.")
  }
  for entry in listing {
    let file = bundle.appendingPathComponent(entry.path)
    if let link = entry.link {
      guard (try? files.destinationOfSymbolicLink(atPath: file.path)) == link else {
        throw RepairError("Application link mismatch")
      }
      continue
    }
    let attributes = try files.attributesOfItem(atPath: file.path)
    let isFile = attributes[.type] as? FileAttributeType == .typeRegular
    guard isFile, let size = entry.size, attributes[.size] as? Int == size else {
      throw RepairError("Application size/type mismatch: \(entry.path)")
    }
    guard try sha256(of: file) == entry.sha256 else {
      throw RepairError(
        "程序文件不匹配，未做修改。请使用完整安装包。",
        "Application files do not match. Nothing was changed; use the full installer.")
    }
  }
}

func matches(_ bundle: URL, _ listing: [Entry]) -> Bool {
  (try? verify(bundle, listing)) != nil
}

/// Lists the paths of files and links, without following the links.
private func listPaths(_ bundle: URL) throws -> Set<String> {
  guard let found = files.enumerator(atPath: bundle.path) else {
    throw RepairError("Cannot read application")
  }
  var paths = Set<String>()
  while let path = found.nextObject() as? String {
    let type = found.fileAttributes?[.type] as? FileAttributeType
    if type == .typeRegular || type == .typeSymbolicLink { paths.insert(path) }
  }
  return paths
}

func size(of file: URL) throws -> Int {
  try files.attributesOfItem(atPath: file.path)[.size] as? Int ?? 0
}

func sha256(of data: Data) -> String {
  hexadecimal(SHA256.hash(data: data))
}

func sha256(of file: URL) throws -> String {
  let handle = try FileHandle(forReadingFrom: file)
  defer { try? handle.close() }
  var hash = SHA256()
  var isAtEnd = false
  while !isAtEnd {
    // Without a pool of its own, each piece would stay in memory until the whole file is read.
    try autoreleasepool {
      let piece = try handle.read(upToCount: pieceSize) ?? Data()
      hash.update(data: piece)
      isAtEnd = piece.isEmpty
    }
  }
  return hexadecimal(hash.finalize())
}

private func hexadecimal(_ digest: SHA256Digest) -> String {
  digest.map { String(format: "%02x", $0) }.joined()
}

func verifySignature(_ bundle: URL) throws {
  let status = try run("/usr/bin/codesign", "--verify", "--deep", "--strict", bundle.path)
  guard status == 0 else {
    throw RepairError(
      "程序完整性检查失败，原程序保持不变。",
      "Application integrity check failed. The original app is unchanged.")
  }
}

func requireClosed(_ app: URL) throws {
  let isOpen = NSRunningApplication.runningApplications(withBundleIdentifier: Release.bundleID)
    .contains { running in
      // The system may still list an application that has just ended.
      running.bundleURL?.resolvingSymlinksInPath().path == app.path
        && isRunning(running.processIdentifier)
    }
  guard !isOpen else {
    throw RepairError(
      "请先退出 Tavrin，再重新打开修复工具。", "Quit Tavrin, then reopen this repair tool.")
  }
}

func isRunning(_ process: pid_t) -> Bool {
  kill(process, 0) == 0 || errno != ESRCH
}

/// Exchanges two applications in one step, so that there is always one in place.
func exchange(_ one: URL, _ other: URL) throws {
  let status = renameatx_np(AT_FDCWD, one.path, AT_FDCWD, other.path, UInt32(RENAME_SWAP))
  guard status == 0 else {
    throw RepairError(
      "无法替换程序，原程序保持不变。请检查安装目录的写入权限。",
      "Could not replace the app. The original is unchanged. Check write access to its folder.")
  }
}

/// Waits for the program and answers its exit status.
@discardableResult
func run(_ program: String, _ arguments: String...) throws -> Int32 {
  let process = Process()
  process.executableURL = URL(fileURLWithPath: program)
  process.arguments = arguments
  try process.run()
  process.waitUntilExit()
  return process.terminationStatus
}
