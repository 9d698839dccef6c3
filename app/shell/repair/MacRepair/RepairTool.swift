import AppKit
import UniformTypeIdentifiers

/// Lets users choose an installed application that can't update itself, and repairs it.
func showRepairTool(_ given: [String]) {
  let application = NSApplication.shared
  application.setActivationPolicy(.regular)
  application.activate(ignoringOtherApps: true)
  guard let app = chooseApplication(given) else { return }

  switch showProgress(during: { try install(app.path) }) {
  case .success(let outcome):
    let title =
      outcome.status == "already-current"
      ? localized("已安装本次修复", "This repair is already installed")
      : isBootstrapPackage
        ? localized("一键更新已启用", "In-app updates are ready")
        : localized("修复完成", "Repair complete")
    let text =
      isBootstrapPackage
      ? localized(
        "以后可在桌面端检查更新，下载修复并重启。版本号和本地数据保持不变。",
        "Future repairs are available from Check for Updates in the app. Its version and local data are unchanged."
      )
      : localized(
        "现在可以打开 Tavrin。版本号和本地数据保持不变。",
        "You can now open Tavrin. Its version and local data are unchanged.")
    showResult(title, text)
  case .failure(let error):
    let title = localized("未能完成修复", "Repair could not be completed")
    showResult(title, error.localizedDescription)
  }
}

private func chooseApplication(_ given: [String]) -> URL? {
  let panel = NSOpenPanel()
  panel.title = localized("选择已安装的 Tavrin", "Choose your installed Tavrin")
  panel.message = localized(
    "请先退出 Tavrin。修复保留 \(Release.version) 版本，不改动本地数据。",
    "Quit Tavrin first. This repair keeps version \(Release.version) and leaves your local data unchanged."
  )
  panel.prompt = localized("安装修复", "Install repair")
  panel.allowedContentTypes = [.applicationBundle]
  let option = given.firstIndex(of: "--fixture-folder")
  let folder = option.flatMap { $0 + 1 < given.count ? given[$0 + 1] : nil } ?? "/Applications"
  panel.directoryURL = URL(fileURLWithPath: folder)
  return panel.runModal() == .OK ? panel.url : nil
}

private func showProgress(
  during work: @escaping () throws -> Outcome
) -> Result<Outcome, Error> {
  let alert = createAlert(
    localized("正在验证并更新…", "Verifying and updating…"),
    localized("完成后再打开 Tavrin。", "Open Tavrin after this finishes."),
    button: localized("请稍候", "Please wait"))
  alert.buttons.first?.isEnabled = false
  var result: Result<Outcome, Error>?
  DispatchQueue.global().async {
    let finished = Result(catching: work)
    DispatchQueue.main.async {
      result = finished
      NSApp.stopModal()
    }
  }
  while result == nil { alert.runModal() }
  alert.window.orderOut(nil)
  return result ?? .failure(CancellationError())
}

private func showResult(_ title: String, _ text: String) {
  createAlert(title, text, button: localized("完成", "Done")).runModal()
}

private func createAlert(_ title: String, _ text: String, button: String) -> NSAlert {
  let alert = NSAlert()
  alert.messageText = title
  alert.informativeText = text
  alert.addButton(withTitle: button)
  return alert
}
