/**
 * The global objects of the phone's script application, as far as the scripts use them. Each file
 * declares the ones that it needs.
 */
export type Phone = {
  Keychain: {
    /**
     * A script can ask this before get, whose type leaves no room for a missing key.
     */
    contains: (key: string) => boolean;
    get: (key: string) => string;
    set: (key: string, value: string) => void;
  };
  Request: new (url: string) => PhoneRequest;
  FileManager: { local: () => PhoneFiles };
  Alert: new () => PhoneAlert;
  UITable: new () => PhoneTable;
  UITableRow: new () => PhoneRow;
  ListWidget: new () => PhoneWidget;
  Script: { name: () => string; setWidget: (widget: PhoneWidget) => void; complete: () => void };
  config: { runsInWidget: boolean; widgetFamily?: string | null };
  /**
   * Values come out of a link as text, so a numeric id arrives as '4' and has to be converted or
   * compared as text.
   */
  args: { queryParameters: Record<string, string> };
  URLScheme: { forRunningScript: () => string };
  Safari: { open: (url: string) => void };
  Pasteboard: { copyString: (text: string) => void };
  UUID: { string: () => string };
  /**
   * Null stands for text that can't be decoded. Check for it before Image.fromData, which takes no
   * null.
   */
  Data: { fromBase64String: (text: string) => object | null };
  Image: { fromData: (data: object) => object | null };
  Size: new (width: number, height: number) => object;
  Color: {
    new (hex: string): PhoneColor;
    dynamic: (light: PhoneColor, dark: PhoneColor) => PhoneColor;
  };
  Font: Record<'systemFont' | 'mediumSystemFont' | 'semiboldSystemFont', (size: number) => object>;
  Calendar: { forReminders: () => Promise<PhoneCalendar[]> };
  Reminder: { new (): PhoneReminder; all: (lists: PhoneCalendar[]) => Promise<PhoneReminder[]> };
};

/**
 * The compiler accepts any object here, so it won't notice a font that is passed as a colour.
 */
export type PhoneColor = object;

type PhoneRequest = {
  method: string;
  headers: Record<string, string>;
  body: string;
  /** In seconds. */
  timeoutInterval: number;
  loadString: () => Promise<string>;
  loadJSON: () => Promise<unknown>;
  /**
   * Holds details of the answer once a load call has ended. Both fields are optional, so code that
   * reads the status must cope with its absence.
   */
  response: { statusCode?: number; headers?: Record<string, string> };
};

type PhoneFiles = {
  documentsDirectory: () => string;
  joinPath: (folder: string, name: string) => string;
  fileExists: (path: string) => boolean;
  readString: (path: string) => string;
  writeString: (path: string, text: string) => void;
  remove: (path: string) => void;
};

export type PhoneAlert = {
  title: string;
  message: string;
  addAction: (title: string) => void;
  addDestructiveAction: (title: string) => void;
  addCancelAction: (title: string) => void;
  addTextField: (placeholder?: string, text?: string) => void;
  addSecureTextField: (placeholder?: string, text?: string) => void;
  /**
   * Fields count from 0 in the order in which they were added, plain and secure ones together.
   */
  textFieldValue: (index: number) => string;
  /** Returns the index of the chosen action, or -1 for cancelling. */
  presentAlert: () => Promise<number>;
  presentSheet: () => Promise<number>;
};

type PhoneTable = {
  addRow: (row: PhoneRow) => void;
  removeAllRows: () => void;
  /**
   * Rows that change while the table is on screen show up only after this call.
   */
  reload: () => void;
  /**
   * The promise resolves when the user closes the table, so code after an await runs only then.
   */
  present: () => Promise<void>;
};

export type PhoneRow = {
  height: number;
  isHeader: boolean;
  dismissOnSelect: boolean;
  backgroundColor: PhoneColor;
  onSelect: () => void;
  addText: (title?: string, subtitle?: string) => PhoneCell;
  addButton: (title: string) => PhoneCell;
};

type PhoneCell = {
  widthWeight: number;
  titleColor: PhoneColor;
  subtitleColor: PhoneColor;
  onTap: () => void;
};

export type PhoneStack = {
  url: string;
  addText: (text: string) => PhoneText;
  addImage: (image: object) => { imageSize: object };
  addSpacer: (length?: number) => void;
  addStack: () => PhoneStack;
};

/**
 * A widget is also a stack, so code that draws into a stack can draw straight into the widget. The
 * system may refresh later than refreshAfterDate, but not earlier.
 */
type PhoneWidget = PhoneStack & { refreshAfterDate: Date; backgroundColor: PhoneColor };

type PhoneText = {
  font: object;
  textColor: PhoneColor;
  lineLimit: number;
  minimumScaleFactor: number;
};

export type PhoneCalendar = {
  identifier: string;
  title: string;
  allowsContentModifications: boolean;
};

export type PhoneReminder = {
  identifier: string;
  title: string;
  notes: string | null;
  isCompleted: boolean;
  dueDate: Date | null;
  /**
   * A Date has a time in any case, so this flag tells whether it counts: 15:00 on a day, or just
   * the day.
   */
  dueDateIncludesTime: boolean;
  priority: number;
  calendar: PhoneCalendar;
  creationDate: Date | null;
  save: () => void;
  remove: () => void;
};
