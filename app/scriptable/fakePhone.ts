/*
 * Runs the built scripts in Node against an imitation of the phone, and lets the caller act as its
 * user. `createPhone` holds what outlasts a run, such as keychain, files and reminders; `open`
 * starts one script with its own dialog, table and widget texts. The script's calls fill these,
 * while `answer` and `tap` wait until the wanted dialog or row is there and then trigger its
 * handler. Requests go to the `network` function and are recorded. `close` comes last, since it
 * waits for the script to end.
 */
import { createContext, runInContext } from 'node:vm';
import { buildPhoneScripts } from '../../scripts/build/phoneScripts';
import type { Phone, PhoneReminder } from './phone';

type Cell = { title: string; subtitle?: string; onTap?: () => void };
type Row = { cells: Cell[]; onSelect?: () => void };
/**
 * The dialog that is open now. `texts` is the same array that the script reads its fields from, so
 * a change to it counts as typing.
 */
type Shown = {
  title: string;
  message: string;
  actions: string[];
  texts: string[];
  choose: (place: number) => void;
};
type Opened = { widget?: string; query?: Record<string, string> };

/**
 * Started once on import. Each phone awaits the same promise, so the scripts are not built again.
 */
const scripts = buildPhoneScripts();

/** A phone that runs the built scripts. As on a real one, anything it does not have is an error. */
export async function createPhone(network: (request: Request) => Promise<Response>) {
  const sources = await scripts;
  const keychain = new Map<string, string>();
  const files = new Map<string, string>();
  const opened: string[] = [];
  const clipboard: string[] = [];
  const reminders = new Map<string, PhoneReminder>();
  const lists = [
    { identifier: 'home/1', title: '家', allowsContentModifications: true },
    { identifier: 'shared', title: '共享', allowsContentModifications: false },
  ];
  /** All requests, and how many bytes each answer had. */
  const requests: { method: string; path: string; id: string | null; bytes: number }[] = [];

  return { keychain, files, opened, clipboard, reminders, lists, requests, open };

  // Starts a script without waiting for its end. A second call on the same phone finds the files
  // and keychain entries that the first one left.
  function open(name: string, { widget, query = {} }: Opened = {}) {
    let alert: Shown | null = null;
    let rows: Row[] = [];
    let closeTable = () => {};
    let isComplete = false;
    const drawn: string[] = [];

    function createAlert() {
      const actions: string[] = [];
      const texts: string[] = [];
      const own = { title: '', message: '' };
      const add = (list: string[]) => (title: string) => void list.push(readString(title));
      const addField = (_placeholder = '', text = '') => void texts.push(readString(text));
      const present = async () => {
        // A script that shows a second dialog before the first is answered fails here, as the
        // first would otherwise be lost.
        if (alert) throw new Error(`"${alert.title}" is still open`);
        return new Promise<number>((resolve) => {
          // `alert` is cleared before the promise resolves, so the script can present its next
          // dialog at once.
          const choose = (place: number) => {
            alert = null;
            resolve(place);
          };
          alert = { ...own, actions, texts, choose };
        });
      };
      return strict(
        Object.assign(own, {
          addAction: add(actions),
          addDestructiveAction: add(actions),
          addCancelAction: readString,
          addTextField: addField,
          addSecureTextField: addField,
          textFieldValue: (index: number) => readString(texts[index]),
          presentAlert: present,
          presentSheet: present,
        }),
      );
    }

    function createTable() {
      let added: Row[] = [];
      // Added rows become visible only through `reload` or `present`. The copy keeps later calls
      // of `addRow` from showing early.
      const reload = () => {
        rows = [...added];
      };
      return strict({
        addRow: (row: Row) => void added.push(row),
        removeAllRows: () => {
          added = [];
        },
        reload,
        // Stays pending while the table is open. `close` ends it through `closeTable`.
        present: () =>
          new Promise<void>((resolve) => {
            reload();
            closeTable = resolve;
          }),
      });
    }

    function createRow() {
      const cells: Cell[] = [];
      const look = { widthWeight: 1, titleColor: null, subtitleColor: null };
      const add = (title?: string, subtitle?: string) => {
        // `onTap` is listed although undefined, because `strict` rejects setting a name that the
        // object does not have yet.
        const cell = strict({ title: title ?? '', subtitle, onTap: undefined, ...look });
        cells.push(cell);
        return cell;
      };
      return strict({
        cells,
        height: 44,
        isHeader: false,
        dismissOnSelect: true,
        backgroundColor: null,
        onSelect: undefined,
        addText: add,
        addButton: add,
      });
    }

    // Serves as the widget and as each stack nested in it. All of them add to the one list
    // `drawn`, in the order of the calls.
    function createStack(): object {
      return strict({
        url: '',
        addText: (text: string) => {
          drawn.push(readString(text));
          return strict({ font: null, textColor: null, lineLimit: 0, minimumScaleFactor: 1 });
        },
        addImage: () => strict({ imageSize: null }),
        addSpacer: () => {},
        addStack: createStack,
        refreshAfterDate: null,
        backgroundColor: null,
      });
    }

    function createRequest(url: string) {
      let headers: Record<string, string> = {};
      const call = { method: 'GET', body: undefined, timeoutInterval: 60, response: {} };
      const loadString = async () => {
        const { method, body } = call;
        const { pathname, search } = new URL(url);
        const asked = new Request(url, { method, headers, body });
        const sent = { method, path: pathname + search, id: headers['Idempotency-Key'] ?? null };
        const record = { ...sent, bytes: 0 };
        // Recorded before the network is asked, so a request that fails is listed too, with 0
        // bytes.
        requests.push(record);
        const answer = await network(asked);
        const text = await answer.text();
        record.bytes = Buffer.byteLength(text);
        // Header names arrive in capitals, for instance ETAG, so a script has to look them up
        // regardless of case.
        call.response = {
          statusCode: answer.status,
          headers: Object.fromEntries(
            [...answer.headers].map(([header, value]) => [header.toUpperCase(), value]),
          ),
        };
        return text;
      };
      return strict(
        Object.defineProperty(
          Object.assign(call, { loadString, loadJSON: async () => JSON.parse(await loadString()) }),
          'headers',
          {
            // Returns a copy, so a header added to `call.headers` is lost. Only assigning the
            // whole object has an effect.
            get: () => ({ ...headers }),
            set: (value) => {
              headers = { ...value };
            },
          },
        ),
      );
    }

    function createReminder(stored?: PhoneReminder) {
      const reminder: PhoneReminder = {
        identifier: crypto.randomUUID(),
        title: '',
        notes: null,
        isCompleted: false,
        dueDate: null,
        dueDateIncludesTime: false,
        priority: 0,
        calendar: { identifier: '', title: '', allowsContentModifications: false },
        creationDate: new Date(),
        ...stored,
        // These two follow `...stored` because a stored copy brings along its old functions, which
        // would act on the old object. Saving stores a copy too, so later changes stay unseen
        // until the next `save`.
        save: () => void reminders.set(reminder.identifier, { ...reminder }),
        remove: () => void reminders.delete(reminder.identifier),
      };
      return strict(reminder);
    }
    // Gives new objects on each call: changing one leaves the stored reminder alone until it is
    // saved.
    createReminder.all = async (of: { identifier: string }[]) =>
      [...reminders.values()]
        .filter(({ calendar }) => of.some(({ identifier }) => identifier === calendar.identifier))
        .map((reminder) => createReminder(reminder));

    // A new context has the built-ins of JavaScript but not those of Node, so any other name a
    // script uses must be listed here. `Date` is passed in so that script and caller share one
    // clock, even a replaced one.
    const context = {
      Date,
      Alert: createAlert,
      UITable: createTable,
      UITableRow: createRow,
      Reminder: createReminder,
      Request: createRequest,
      ListWidget: createStack,
      Keychain: strict({
        contains: (key: string) => keychain.has(key),
        get: (key: string) => readString(keychain.get(key)),
        set: (key: string, value: string) => void keychain.set(key, readString(value)),
      }),
      FileManager: {
        local: () =>
          strict({
            documentsDirectory: () => '/documents',
            joinPath: (folder: string, file: string) => `${folder}/${file}`,
            fileExists: (path: string) => files.has(path),
            readString: (path: string) => readString(files.get(path)),
            writeString: (path: string, text: string) => void files.set(path, readString(text)),
            remove: (path: string) => {
              // Removing a missing file is an error, so scripts must check that it exists first.
              if (!files.delete(path)) throw new Error(`No file ${path}`);
            },
          }),
      },
      Script: strict({
        name: () => 'My tasks',
        setWidget: () => {},
        complete: () => {
          isComplete = true;
        },
      }),
      config: { runsInWidget: widget !== undefined, widgetFamily: widget },
      args: { queryParameters: query },
      URLScheme: { forRunningScript: () => 'scriptable:///run/My%20tasks' },
      Safari: { open: (url: string) => void opened.push(url) },
      Pasteboard: { copyString: (text: string) => void clipboard.push(readString(text)) },
      UUID: { string: () => crypto.randomUUID().toUpperCase() },
      Data: { fromBase64String: (text: string) => (atob(text).startsWith('\x89PNG') ? {} : null) },
      Image: { fromData: (data: object) => data },
      // A `function`, since scripts call it with `new`, which an arrow function does not allow.
      Size: function create() {},
      Color: Object.assign(function create() {}, { dynamic: () => ({}) }),
      Font: strict({
        systemFont: () => ({}),
        mediumSystemFont: () => ({}),
        semiboldSystemFont: () => ({}),
      }),
      Calendar: { forReminders: async () => lists },
    } satisfies Record<keyof Phone | 'Date', unknown>;
    // The async wrapper permits `await` and `return` at the top level of a script. The line break
    // keeps a comment on its last line from swallowing the closing brace. If the script throws,
    // `ended` rejects, and `close` passes the error on.
    const ended: Promise<void> = runInContext(
      `(async () => {${sources[name]}\n})()`,
      createContext(context),
    );

    const list = () => rows.map(({ cells }) => cells.map(readCell).join(' | '));
    return {
      /** The texts that a widget shows, and the rows of the table. */
      drawn,
      list,
      /** Waits for the dialog with this title, and chooses an action. Null cancels. */
      async answer(title: string, action: string | null, ...texts: string[]) {
        const shown = await waitFor(() => {
          if (alert?.title !== title) throw new Error(`"${title}" is not asked: ${alert?.title}`);
          return alert;
        });
        // Cancelling gives -1, which matches no action. The label of the cancel button is not kept
        // in `actions`, so it can't be chosen by name.
        const place = action === null ? -1 : shown.actions.indexOf(action);
        if (action !== null && place < 0) throw new Error(`No ${action}: ${shown.actions}`);
        // Copied before the next line overwrites the fields, so the caller gets the texts that the
        // dialog offered.
        const offered = { message: shown.message, actions: shown.actions, texts: [...shown.texts] };
        // Replaces only as many fields as there are texts: with two fields and one text, the
        // second keeps its offered value.
        shown.texts.splice(0, texts.length, ...texts);
        shown.choose(place);
        return offered;
      },
      /** Waits for a row with this text, and taps it or its button. */
      async tap(text: string, button?: string) {
        const row = await waitFor(() => {
          const found = rows.find(({ cells }) =>
            cells.some((cell) => readCell(cell).includes(text)),
          );
          if (!found) throw new Error(`No ${text} in\n${list().join('\n')}`);
          return found;
        });
        const wanted = button ?? text;
        // Without `button`, a button whose own title contains the text is preferred, and otherwise
        // the row itself is tapped.
        const cell = row.cells.find(({ title, onTap }) => onTap && title.includes(wanted));
        if (!cell && button) throw new Error(`No ${button} beside ${text}`);
        (cell?.onTap ?? row.onSelect)?.();
      },
      async close() {
        // Does nothing if no table has been presented yet. A script that presents one later would
        // then keep `ended` waiting, so wait for a row first.
        closeTable();
        await ended;
        if (!isComplete) throw new Error('The script has not said that it ends');
      },
    };
  }
}

const readCell = ({ title, subtitle }: Cell) => (subtitle ? `${title} (${subtitle})` : title);

/**
 * Tries up to 500 times, 10 ms apart, so for about five seconds. `find` must throw while there is
 * nothing to return, as any returned value ends the wait. The last call lies outside the `try`, so
 * its error reaches the caller.
 */
async function waitFor<Found>(find: () => Found): Promise<Found> {
  for (let tries = 0; tries < 500; tries++) {
    try {
      return find();
    } catch {
      await new Promise((resolve) => setTimeout(resolve, 10));
    }
  }
  return find();
}

/** The real phone accepts only texts here, and ends the script for anything else. */
function readString(value: unknown): string {
  if (typeof value !== 'string') throw new TypeError(`Expected a text, but got ${value}`);
  return value;
}

/** Throws for a name that the phone does not have, where JavaScript would say undefined. */
function strict<Known extends object>(object: Known): Known {
  const check = (name: string | symbol) => {
    // `then` is let through because promises look for it on any object they resolve with. Symbols
    // are let through as well, since JavaScript itself looks them up. A name whose value is
    // undefined still counts as known.
    if (typeof name === 'string' && name !== 'then' && !(name in object)) {
      throw new TypeError(`The phone knows no ${name}`);
    }
  };
  return new Proxy(object, {
    get(target, name) {
      check(name);
      return Reflect.get(target, name);
    },
    set(target, name, value) {
      check(name);
      return Reflect.set(target, name, value);
    },
  });
}
