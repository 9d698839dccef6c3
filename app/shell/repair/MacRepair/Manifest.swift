import CryptoKit
import Foundation

struct Manifest: Decodable {
  let schema: Int
  let bundleID: String
  let version: String
  /// Every file and link of the application before and after.
  let base: [Entry]
  let target: [Entry]
  let payloadSHA256: String
  let payloadSize: Int
  let files: [ChangedFile]
}

struct Entry: Decodable {
  let path: String
  /// Where a symbolic link leads, as text.
  let link: String?
  let sha256: String?
  let size: Int?
}

struct ChangedFile: Decodable {
  let path: String
  let ops: [BlockCopy]
  let mode: Int?
}

struct BlockCopy: Decodable {
  let source: String
  let offset: Int
  let length: Int
}

/// A manifest, and the file with all bytes that are new.
struct Package {
  let manifest: Manifest
  let data: URL
}

struct RepairError: LocalizedError {
  let errorDescription: String?

  init(_ text: String) {
    errorDescription = text
  }

  init(_ chinese: String, _ english: String) {
    errorDescription = localized(chinese, english)
  }
}

func localized(_ chinese: String, _ english: String) -> String {
  Locale.preferredLanguages.first?.hasPrefix("zh") == true ? chinese : english
}

private let maxManifestSize = 1 << 20
private let damaged = RepairError(
  "修复包损坏，请重新下载。", "The repair package is damaged. Download it again.")

/// Reads the signed package in the folder, or else the package that was shipped with this program.
/// That may hold several manifests, of which the one is taken that fits the reference, an installed
/// application.
func loadPackage(from folder: URL?, for reference: URL?) throws -> Package {
  let (place, document) = try folder.map { ($0, try openSigned($0)) } ?? findOwnPackage(reference)
  let manifest = try JSONDecoder().decode(Manifest.self, from: document)
  guard manifest.schema == 1, manifest.bundleID == Release.bundleID,
    manifest.version == Release.version
  else { throw RepairError("Unsupported repair package") }

  let data = place.appendingPathComponent("patch-data")
  guard try sha256(of: data) == manifest.payloadSHA256 else { throw damaged }
  guard try size(of: data) == manifest.payloadSize else { throw RepairError("Invalid repair size") }
  return Package(manifest: manifest, data: data)
}

private struct Envelope: Decodable {
  let payload: String
  let signature: String
}

private func openSigned(_ folder: URL) throws -> Data {
  let file = folder.appendingPathComponent("manifest.json")
  guard try size(of: file) <= maxManifestSize else { throw RepairError("Manifest too large") }
  let envelope = try JSONDecoder().decode(Envelope.self, from: Data(contentsOf: file))
  guard let payload = Data(base64Encoded: envelope.payload),
    let signature = Data(base64Encoded: envelope.signature),
    let key = Data(base64Encoded: Release.publicKey)
  else { throw RepairError("Invalid signed manifest") }
  let publicKey = try Curve25519.Signing.PublicKey(rawRepresentation: key)
  guard publicKey.isValidSignature(signature, for: payload) else {
    throw RepairError("Invalid update signature")
  }
  return payload
}

/// A manifest that is shipped beside others, each for another installed version.
private struct Choice: Decodable {
  let folder: String
  let sha256: String
}

private var resources: URL { Bundle.main.resourceURL ?? Bundle.main.bundleURL }
private var bootstrapIndex: URL { resources.appendingPathComponent("bootstrap.json") }

/// Whether this program only enables the installed application to update itself from now on.
var isBootstrapPackage: Bool { FileManager.default.fileExists(atPath: bootstrapIndex.path) }

private func findOwnPackage(_ reference: URL?) throws -> (URL, Data) {
  guard isBootstrapPackage else {
    let document = try Data(contentsOf: resources.appendingPathComponent("manifest.json"))
    guard sha256(of: document) == Release.packageHash else { throw damaged }
    return (resources, document)
  }
  let index = try Data(contentsOf: bootstrapIndex)
  guard sha256(of: index) == Release.packageHash else {
    throw RepairError("Bootstrap index mismatch")
  }
  guard let reference else { throw RepairError("Choose the installed application") }

  var upToDate: (URL, Data)?
  for choice in try JSONDecoder().decode([Choice].self, from: index) {
    let folder = resources.appendingPathComponent(choice.folder)
    let document = try Data(contentsOf: folder.appendingPathComponent("manifest.json"))
    guard sha256(of: document) == choice.sha256 else {
      throw RepairError("Bootstrap manifest mismatch")
    }
    let manifest = try JSONDecoder().decode(Manifest.self, from: document)
    if matches(reference, manifest.base) { return (folder, document) }
    if matches(reference, manifest.target) { upToDate = (folder, document) }
  }
  guard let upToDate else {
    throw RepairError(
      "此安装与升级包不匹配，原程序保持不变。",
      "This installation does not match the upgrade. The app is unchanged.")
  }
  return upToDate
}
