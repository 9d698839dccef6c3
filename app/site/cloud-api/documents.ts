/*
 * Writes the published files about the API as strings, from the tables, texts and components that
 * describe it. writeDocuments joins them: the page with its styles and scripts inlined, the
 * OpenAPI description for the origin of CLOUD_MCP_URL, the guide with its gaps filled, and the
 * list of changes as it stands.
 */
import { createElement } from 'react';
import { renderToStaticMarkup } from 'react-dom/server';
import { CLOUD_MCP_URL } from '../../src/services/cloudApi';
import language from '../../src/storage/pageLanguageBeforePaint.js?raw';
import theme from '../../src/ui/theme.css?raw';
import { describeApi } from '../../supabase/functions/tasks-api/describeApi';
import { CLOUD_TOOLS } from '../../supabase/functions/tasks-api/operations';
import changes from './API_CHANGELOG.md?raw';
import { ApiPage } from './ApiPage';
import { MCP_CONFIGURATION } from './examples';
import guide from './MCP.md?raw';
import style from './page.css?raw';
import script from './page.js?raw';
import { TOOL_WORDS } from './texts';

/** All that is published about the task API, by file name. */
export function writeDocuments(): Record<string, string> {
  const page = renderPage();
  return {
    'cloud-api.html': page,
    // The desktop application opens this copy, which it brings along.
    'cloud-api-docs.html': page,
    'openapi.json': JSON.stringify(describeApi(new URL(CLOUD_MCP_URL).origin), null, 2),
    'MCP.md': writeGuide(),
    'API_CHANGELOG.md': changes,
  };
}

/**
 * Styles and scripts must be inline, and nothing may be loaded: an image, a font or a request
 * would be blocked until it is allowed here.
 */
const POLICY = "default-src 'none'; style-src 'unsafe-inline'; script-src 'unsafe-inline'";

function renderPage(): string {
  // This page has no theme setting, so the dark colours follow the system.
  const colors = theme.replace(
    /^\.scene-page .*?\.dark (\{.*?^\})/ms,
    '@media (prefers-color-scheme: dark) { :root $1 }',
  );
  // The language script stands in the head, to run before the body is parsed. The module runs once
  // the whole page is parsed, so it finds the tables and code blocks.
  return `<!doctype html>
<html lang="zh-CN">
  <head>
    <meta charset="utf-8">
    <meta http-equiv="Content-Security-Policy" content="${POLICY}">
    <meta name="viewport" content="width=device-width, initial-scale=1.0">
    <title>TAVRIN API</title>
    <style>${colors}${style}</style>
    <script>${language}</script>
  </head>
  <body>
    ${renderToStaticMarkup(createElement(ApiPage))}
    <script type="module">${script}</script>
  </body>
</html>
`;
}

/**
 * Index 0 of a tool's words is Chinese, 1 English. The address and the configuration are filled in
 * wherever they occur, each list of tools only at its first place.
 */
function writeGuide(): string {
  const [chinese, english] = [0, 1].map((language) =>
    [...CLOUD_TOOLS.keys()]
      .map((name) => `- \`${name}\`: ${TOOL_WORDS[name]?.[language]}`)
      .join('\n'),
  );
  return guide
    .replaceAll('{address}', CLOUD_MCP_URL)
    .replaceAll('{configuration}', MCP_CONFIGURATION)
    .replace('{tools:zh}', chinese ?? '')
    .replace('{tools:en}', english ?? '');
}
