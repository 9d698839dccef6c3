// Sets the link of a reminder, which scripts for Reminders can't. Reads one request from standard
// input and answers on standard output. If it fails, it writes a code to standard error.

import EventKit
import Foundation

struct Request: Decodable {
  let id: String
  let listId: String?
  /// A line in the reminder's notes, by which it is found if its ids have changed.
  let marker: String
  let url: String
  let previousUrl: String?
  let nativeId: String?
}

struct Answer: Encodable {
  let id: String
  let nativeId: String
  let applied: Bool
  let url: String
}

func fail(_ code: String) -> Never {
  FileHandle.standardError.write(Data(code.utf8))
  exit(1)
}

/// Runs the event loop, over which the system answers, until the condition holds.
func wait(until isDone: () -> Bool) {
  let end = Date(timeIntervalSinceNow: 25)
  while !isDone() {
    if Date() > end { fail("reminders_timeout") }
    RunLoop.current.run(mode: .default, before: Date(timeIntervalSinceNow: 0.02))
  }
}

func requestAccess(to store: EKEventStore) {
  var isGranted: Bool?
  let hear: (Bool, Error?) -> Void = { granted, _ in
    DispatchQueue.main.async { isGranted = granted }
  }
  if #available(macOS 14.0, *) {
    store.requestFullAccessToReminders(completion: hear)
  } else {
    store.requestAccess(to: .reminder, completion: hear)
  }
  wait { isGranted != nil }
  if isGranted != true { fail("reminders_access_denied") }
}

func findReminder(_ request: Request, in store: EKEventStore) -> EKReminder? {
  let rawId = request.id.replacingOccurrences(
    of: "x-apple-reminder://", with: "", options: .anchored)
  for id in [request.nativeId, request.id, rawId] {
    guard let id, let item = store.calendarItem(withIdentifier: id) else { continue }
    if let reminder = item as? EKReminder { return reminder }
    break
  }

  let list = store.calendars(for: .reminder).first { $0.calendarIdentifier == request.listId }
  var reminders: [EKReminder]?
  store.fetchReminders(matching: store.predicateForReminders(in: list.map { [$0] })) { found in
    DispatchQueue.main.async { reminders = found ?? [] }
  }
  wait { reminders != nil }
  return reminders?.first { reminder in
    let ids = [reminder.calendarItemIdentifier, reminder.calendarItemExternalIdentifier]
    let lines = (reminder.notes ?? "").components(separatedBy: .newlines)
    return ids.contains(rawId) || lines.contains(request.marker)
  }
}

let input = FileHandle.standardInput.readDataToEndOfFile()
guard let request = try? JSONDecoder().decode(Request.self, from: input) else {
  fail("invalid_reminder_url_input")
}
guard let url = URL(string: request.url),
  ["http", "https"].contains(url.scheme?.lowercased() ?? "")
else { fail("invalid_reminder_url") }

let store = EKEventStore()
requestAccess(to: store)
guard let reminder = findReminder(request, in: store) else { fail("reminders_receipt_missing") }

// Any other link was chosen by the user in Reminders, and stays.
let current = reminder.url?.absoluteString
let isOurs = current == nil || current == request.url || current == request.previousUrl
do {
  if isOurs {
    reminder.url = url
    try store.save(reminder, commit: true)
  }
  let answer = Answer(
    id: request.id, nativeId: reminder.calendarItemIdentifier, applied: isOurs,
    url: reminder.url?.absoluteString ?? "")
  FileHandle.standardOutput.write(try JSONEncoder().encode(answer))
} catch {
  fail("reminders_url_save_failed")
}
