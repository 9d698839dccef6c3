import { spawnSync } from 'node:child_process';
import { accessSync, constants, existsSync, readFileSync } from 'node:fs';
import { delimiter, join } from 'node:path';

const BROWSER_PROGRAMS = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];
const BROWSER_PLACES = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
];

const SCREEN = ['Xvfb', 'xdotool'];
/** @type {Record<string, { programs: string[], packages: string }>} */
const OTHER_BROWSERS = {
  firefox: { programs: ['firefox-esr', ...SCREEN], packages: 'firefox-esr xvfb xdotool' },
  webkit: { programs: ['WebKitWebDriver', ...SCREEN], packages: 'webkit2gtk-driver xvfb xdotool' },
};

const FONTS = [
  [':family=Inter', 'the typeface of the application', 'fonts-inter'],
  [':lang=zh', 'a Chinese font', 'fonts-noto-cjk'],
  [':charset=1f3c3', 'a font for emoji', 'fonts-noto-color-emoji'],
];

/** Installs the packages of the lock file, unless all of them are there. */
export function installPackages() {
  checkNode();
  if (packagesAreInstalled()) return;
  console.log('Installing packages …');
  // One package asks for a newer Node.js, but only to download a program that is not needed here.
  run('npm ci --include=dev --no-audit --no-fund --loglevel=error');
  if (!packagesAreInstalled()) stop('Packages are missing, see above why. To bring them: npm ci');
}

/** Installs Chromium for the page tests, unless there is one. */
export function installChromium() {
  if (findChromium()) return;
  installOnDebian('Chromium', 'chromium');
  if (!findChromium()) {
    stop(
      'No Chrome or Chromium was found. Install one (on Debian: sudo apt-get install chromium), ' +
        'or set TAVRIN_CHROMIUM to its program.',
    );
  }
}

/** @returns {string | undefined} */
export function findChromium() {
  const chosen = process.env.TAVRIN_CHROMIUM;
  if (chosen) return isProgram(chosen) ? chosen : undefined;
  return BROWSER_PROGRAMS.map(findOnPath).find(Boolean) ?? BROWSER_PLACES.find(existsSync);
}

/** Installs the web server for a single test, which is skipped without it. */
export function installNginx() {
  // On a machine with services, installing the package would start a public web server.
  if (!findNginx() && !existsSync('/run/systemd/system')) installOnDebian('nginx', 'nginx-light');
}

/** @returns {string | undefined} */
export const findNginx = () => findOnPath('nginx') ?? ['/usr/sbin/nginx'].find(isProgram);

/** Installs fonts for pictures: the application's own, and those for signs that would be boxes. */
export function installFonts() {
  for (const [pattern = '', name = '', packages = ''] of FONTS) {
    const { stdout } = spawnSync('fc-list', [pattern]);
    if (!stdout?.length) installOnDebian(name, `fontconfig ${packages}`);
  }
}

/** Installs other browsers and a virtual screen for them. Returns the names of those that are there. */
export function installBrowsers(/** @type {string[]} */ names) {
  return names.filter((name) => {
    const { programs = [], packages = '' } = OTHER_BROWSERS[name] ?? {};
    const isThere = () => programs.every(findOnPath);
    if (!isThere()) installOnDebian(name, packages);
    if (!isThere()) console.error(`No ${name} here. On Debian: sudo apt-get install ${packages}`);
    return isThere();
  });
}

function checkNode() {
  const { engines } = JSON.parse(readFileSync(new URL('../package.json', import.meta.url), 'utf8'));
  const [oldest = ''] = engines.node.match(/[\d.]+/);
  if (process.versions.node.localeCompare(oldest, 'en', { numeric: true }) < 0) {
    stop(`Tavrin needs Node.js ${oldest} or newer, and this is ${process.versions.node}.`);
  }
}

function packagesAreInstalled() {
  const installed = readPackages('node_modules/.package-lock.json');
  return Object.entries(readPackages('package-lock.json')).every(
    // Optional packages may be for other platforms.
    ([path, { version, optional }]) => !path || optional || installed[path]?.version === version,
  );
}

/** @returns {Record<string, { version: string, optional?: boolean }>} */
function readPackages(/** @type {string} */ lockFile) {
  const file = new URL(`../${lockFile}`, import.meta.url);
  return existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')).packages : {};
}

function findOnPath(/** @type {string} */ program) {
  const folders = (process.env.PATH ?? '').split(delimiter);
  return folders.map((folder) => join(folder, program)).find(isProgram);
}

function isProgram(/** @type {string} */ file) {
  try {
    accessSync(file, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}

function installOnDebian(/** @type {string} */ name, /** @type {string} */ packages) {
  if (!findOnPath('apt-get') || process.getuid?.() !== 0) return;
  console.log(`Installing ${name} …`);
  run(`apt-get update -qq && DEBIAN_FRONTEND=noninteractive apt-get install -qq ${packages}`);
}

function run(/** @type {string} */ command) {
  spawnSync(command, { shell: true, stdio: ['ignore', 'inherit', 'inherit'] });
}

/** @returns {never} */
export function stop(/** @type {string} */ message) {
  console.error(`\n${message}`);
  process.exit(1);
}
