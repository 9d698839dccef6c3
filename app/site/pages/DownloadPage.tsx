/*
 * Lays out the download page: the Mac application, the browser extensions, the guide to installing
 * the web application and a link to open it directly. Most keys are put together from a prefix, a
 * name and a suffix, so the constants at the top decide which entries appear and in what order.
 * `DESKTOP_DOWNLOAD` switches parts of the Mac section: without it a notice replaces the button,
 * and the installation steps and first aid disappear.
 */
import { keysOf, Text } from '../texts';
import { DESKTOP_DOWNLOAD } from './desktopDownload';
import { Shot } from './Shot';

/**
 * Each name picks the title and body of a card: `quick` reads `mac_quick_title` and
 * `mac_quick_body`.
 */
const FEATURES = ['quick', 'widgets', 'dock', 'notes', 'tray', 'shortcuts', 'assistant'];
/**
 * Each name picks the texts `live_scene_capture` and `live_scene_capture_task`, to take the first,
 * and is also the class of its list item.
 */
const SCENES = ['capture', 'focus', 'dock'];
/**
 * The names start the keys of the guide's steps. `InstallGuide` compares with `desktop` by name,
 * so renaming that one changes more than its texts.
 */
const PLATFORMS = ['desktop', 'ios', 'android', 'safari'];
/**
 * The key picks the texts, such as `extension_toolbar_title`, and the value is the file that the
 * card's link downloads.
 */
const EDITIONS = { toolbar: '/tavrin-extension.zip', newtab: '/tavrin-newtab-extension.zip' };

/**
 * Returns a key and not the text itself: `heading` becomes `download_page.heading`, which `Text`
 * receives as `k`.
 */
const text = (name: string) => `download_page.${name}`;

/**
 * `DESKTOP_DOWNLOAD` is tested three times instead of once because the scenes, the features and
 * the diagram stand between the tested parts and show in either case.
 */
export function DownloadPage() {
  return (
    <div className="wrap">
      <header className="opening">
        <Text as="h1" k={text('heading')} />
        <Text as="p" className="lead" k={text('description')} />
      </header>
      <section>
        <Text as="h2" k={text('mac_heading')} />
        <Text as="p" className="lead" k={text('mac_intro')} />
        {DESKTOP_DOWNLOAD ? (
          <p className="actions">
            <Text as="a" className="button" href={DESKTOP_DOWNLOAD} k={text('mac_download')} />
            <Text className="muted" k={text('requirements')} />
          </p>
        ) : (
          <Text as="p" k={text('mac_unavailable')} />
        )}
        <Scenes />
        {DESKTOP_DOWNLOAD && (
          <>
            <Text as="h3" k={text('mac_install_heading')} />
            <Steps name="mac_install" />
          </>
        )}
        <Text as="h3" id="mac-features-heading" k={text('mac_features_heading')} />
        <div className="cards">
          {FEATURES.map((name) => (
            <section key={name} className="lens-card">
              <Text as="h4" k={text(`mac_${name}_title`)} />
              <Text as="p" k={text(`mac_${name}_body`)} />
            </section>
          ))}
        </div>
        <Diagram />
        <Text as="p" className="muted" k={text('mac_data_note')} />
        {DESKTOP_DOWNLOAD && <FirstAid />}
      </section>
      <section>
        <Text as="h2" id="extension-heading" k={text('extension_heading')} />
        <Text as="p" className="lead" k={text('extension_intro')} />
        <div className="cards">
          {Object.entries(EDITIONS).map(([name, file]) => (
            <section key={name} className="lens-card">
              <Text as="h3" k={text(`extension_${name}_title`)} />
              <Text as="p" k={text(`extension_${name}_body`)} />
              <Text
                as="a"
                className="button plain"
                href={file}
                download
                k={text(`extension_${name}_download`)}
              />
            </section>
          ))}
        </div>
        <Text as="h3" k={text('extension_install_heading')} />
        <Steps name="extension_install" />
        <p>
          <Text as="strong" k={text('extension_pin_title')} />{' '}
          <Text k={text('extension_pin_body')} />
        </p>
        <p className="muted">
          <Text k={text('extension_compatibility')} /> <Text k={text('extension_data_note')} />
        </p>
      </section>
      <section>
        <Text as="h2" id="pwa-heading" k={text('pwa_heading')} />
        <Text as="p" className="lead" k={text('pwa_body')} />
        <InstallGuide />
      </section>
      <section className="closing">
        <Text as="h2" k={text('web_heading')} />
        <Text as="p" k={text('web_body')} />
        <Text as="a" href="/" className="button" k={text('open_web')} />
        <Shot name="dashboard" className="wide" alt={text('preview_alt')} />
      </section>
    </div>
  );
}

/**
 * Reads exactly three texts, so `mac_install` gives `mac_install_1` to `mac_install_3`. Nothing
 * checks that they exist, and a fourth would not show.
 */
function Steps({ name }: { name: string }) {
  return (
    <ol className="steps">
      {[1, 2, 3].map((number) => (
        <Text as="li" key={number} k={text(`${name}_${number}`)} />
      ))}
    </ol>
  );
}

/** Steps for a Mac that refuses to open the downloaded application. */
function FirstAid() {
  // Both answers use the native `details` element, which opens without a script. The page's entry
  // in `PAGES` names none of its own.
  return (
    <>
      <details className="question">
        <Text as="summary" k={text('mac_unsigned_heading')} />
        <Text as="p" k={text('mac_unsigned_body')} />
        <Steps name="mac_unsigned" />
      </details>
      <details className="question">
        <Text as="summary" k={text('mac_repair_heading')} />
        <Text as="p" k={text('mac_repair_body')} />
        <pre>
          <Text as="code" k={text('mac_repair_command')} />
        </pre>
      </details>
    </>
  );
}

/** What a minute with the desktop application looks like. */
function Scenes() {
  // The drawn desk holds no text and is hidden from screen readers, so the paragraphs below it
  // have to tell the scene by themselves. The `capture` scene alone gets a third line, which says
  // that the note is saved.
  return (
    <figure>
      <Text as="figcaption" className="eyebrow" k={text('demo_title')} />
      <ol className="scenes">
        {SCENES.map((scene) => (
          <li key={scene} className={scene}>
            <div aria-hidden="true" className="desk">
              <i />
            </div>
            <Text as="p" k={text(`live_scene_${scene}`)} />
            <Text as="p" className="note" k={text(`live_scene_${scene}_task`)} />
            {scene === 'capture' && <Text as="small" k={text('live_scene_saved')} />}
          </li>
        ))}
      </ol>
    </figure>
  );
}

/**
 * Each name is the class of its paragraph and part of two keys: `sidebar` reads `diagram_sidebar`
 * and `diagram_sidebar_body`.
 */
function Diagram() {
  return (
    <figure className="diagram">
      <div className="screen">
        {['sidebar', 'island', 'widgets'].map((name) => (
          <p key={name} className={name}>
            <Text as="strong" k={text(`diagram_${name}`)} />
            <Text as="small" k={text(`diagram_${name}_body`)} />
          </p>
        ))}
      </div>
      <Text as="figcaption" className="muted" k={text('diagram_label')} />
    </figure>
  );
}

/**
 * Shows the steps for each platform, with `desktop` unfolded at first. Steps count from 0 here,
 * unlike in `Steps`, and a platform may have fewer than three: without `ios_2_title` the list for
 * `ios` ends after two. Only the title is tested, so each title needs a body beside it.
 */
function InstallGuide() {
  // A key that serves as a prefix. `keysOf` lists the names below it without that prefix, hence
  // the comparison with `ios_0_title` and not with a full key.
  const guide = text('pwa_guide');
  return (
    <>
      <Text as="h3" k={`${guide}.heading`} />
      {PLATFORMS.map((platform) => (
        <details key={platform} className="question" open={platform === 'desktop'}>
          <Text as="summary" k={`${guide}.${platform}`} />
          <ol className="steps">
            {[0, 1, 2]
              .filter((step) => keysOf(guide).includes(`${platform}_${step}_title`))
              .map((step) => (
                <li key={step}>
                  <Text as="strong" k={`${guide}.${platform}_${step}_title`} />
                  <Text as="p" k={`${guide}.${platform}_${step}_body`} />
                </li>
              ))}
          </ol>
          {platform === 'desktop' && <Text as="p" className="muted" k={`${guide}.desktop_edge`} />}
        </details>
      ))}
      <Text as="p" className="muted" k={`${guide}.note`} />
    </>
  );
}
