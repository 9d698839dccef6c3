/*
 * Replaces a page that failed to render with a plain screen that offers a reload, a backup, a
 * reset and links to the website. Boundary catches the error and hands it to Fallback, which
 * prints it in a folded section. The styles are inline objects and the texts are fixed, so the
 * screen needs neither a stylesheet nor loaded translations. The constants stand below the
 * components that use them, which works because they are read only during rendering, after the
 * module has run.
 */
import { type CSSProperties, type ReactNode, useEffect } from 'react';
import { APP_ICON_URL } from '../dashboard/settings/appIcon';
import { getWebUrl } from '../services/getWebUrl';
import { resetPage } from '../services/resetPage';
import { settings } from '../services/settings';
import { saveBackup } from '../sync/data/saveBackup';
import { Boundary } from '../ui/Boundary';
import { hideLaunchScreen } from './hideLaunchScreen';

/** Shown when a whole page fails. It uses no code that might be the cause. */
export function ErrorBoundary({ children }: { children: ReactNode }) {
  return <Boundary fallback={(error) => <Fallback error={error} />}>{children}</Boundary>;
}

function Fallback({ error }: { error: unknown }) {
  // The launch screen could otherwise still cover this page. On pages without one the call does
  // nothing, and a second run is harmless.
  useEffect(hideLaunchScreen, []);
  return (
    <main style={PAGE}>
      <div style={CARD}>
        <span style={TILE}>
          <img src={APP_ICON_URL} alt="Tavrin" width={44} height={44} />
        </span>
        <h1 style={{ margin: '16px 0 8px', font: '800 28px/1.2 system-ui, sans-serif' }}>Tavrin</h1>
        <p style={{ ...QUIET, margin: '0 0 24px' }}>
          专为神经多样性大脑打造的高效、低认知负荷工作台。
          <br />A neurodivergent-friendly productivity system designed to help minds work with their
          flow.
        </p>
        <div style={ROW}>
          <button type="button" style={SOLID} onClick={() => location.reload()}>
            🔄 重新加载 / Reload
          </button>
          <button type="button" style={PILL} onClick={saveBackup}>
            💾 保存备份 / Save Backup
          </button>
          <button type="button" style={PILL} onClick={resetPage}>
            ⚡ 重置缓存 / Reset Cache
          </button>
          <a style={PILL} href={getWebUrl('/product')}>
            📖 产品介绍 / Product
          </a>
        </div>
        <div style={TILES}>
          {FEATURES.map(([title, caption, page]) => (
            <a key={page} style={FEATURE} href={getWebUrl(`/product/${page}`)}>
              <strong>{title}</strong>
              <br />
              <span style={QUIET}>{caption}</span>
            </a>
          ))}
        </div>
        <footer style={{ ...ROW, ...QUIET }}>
          {settings.supportEmail && (
            <span>
              客户支持：
              <a style={LINK} href={`mailto:${settings.supportEmail}`}>
                {settings.supportEmail}
              </a>
            </span>
          )}
          <a style={LINK} href={getWebUrl('/terms')}>
            服务条款
          </a>
          <a style={LINK} href={getWebUrl('/privacy')}>
            隐私政策
          </a>
          <a style={LINK} href={getWebUrl('/about')}>
            关于我们
          </a>
        </footer>
        <details style={{ ...QUIET, marginTop: 20 }}>
          <summary>诊断信息 / Diagnostic Info</summary>
          <pre style={{ whiteSpace: 'pre-wrap', overflowWrap: 'anywhere', textAlign: 'start' }}>
            {String(error)}
          </pre>
        </details>
      </div>
    </main>
  );
}

/**
 * Each entry holds a title, a caption and the last part of the address, so brain-dump leads to
 * /product/brain-dump. That part is also the React key and must be unique.
 */
const FEATURES = [
  ['Brain Dump', '快速记录想法，清空大脑负荷', 'brain-dump'],
  ['Focus Clock', '支持「专注至」的低压专注钟', 'focus-clock'],
  ['Energy Menu', '依据精力与多巴胺匹配微行动', 'energy-menu'],
  ['Hormone Radar', '生理周期与认知精力预测', 'hormone-radar'],
] as const;

/**
 * The colours are fixed, so the light scheme is fixed too; otherwise browser-drawn parts could
 * turn dark. With border-box, the padding counts towards the window's height instead of adding 32
 * pixels to it.
 */
const PAGE: CSSProperties = {
  display: 'grid',
  placeItems: 'center',
  boxSizing: 'border-box',
  minHeight: '100dvh',
  padding: 16,
  background: '#FAFAFA',
  color: '#18181b',
  colorScheme: 'light',
  font: '15px/1.5 system-ui, sans-serif',
};

/**
 * At full width, 720 pixels less the padding and borders leave 670 for the content.
 */
const CARD: CSSProperties = {
  boxSizing: 'border-box',
  width: '100%',
  maxWidth: 720,
  padding: '32px 24px',
  border: '1px solid rgb(24 24 27 / 8%)',
  borderRadius: 24,
  background: '#fff',
  boxShadow: '0 16px 40px -20px rgb(24 24 27 / 16%)',
  textAlign: 'center',
};

const TILE: CSSProperties = {
  display: 'inline-grid',
  placeItems: 'center',
  width: 64,
  height: 64,
  borderRadius: 18,
  background: '#f4f4f5',
};

const ROW: CSSProperties = {
  display: 'flex',
  flexWrap: 'wrap',
  justifyContent: 'center',
  gap: '8px 12px',
};

/**
 * Four columns need 4 × 140 + 3 × 12 = 596 pixels and fit into the 670 of a full-width card.
 * Narrower cards wrap without a media query.
 */
const TILES: CSSProperties = {
  display: 'grid',
  gridTemplateColumns: 'repeat(auto-fit, minmax(140px, 1fr))',
  gap: 12,
  margin: '28px 0 24px',
};

/**
 * Serves buttons and links alike, so it clears the border of the one and the underline of the
 * other. A line of 24 pixels and twice 10 of padding make 44, and a radius of 22 rounds the ends
 * fully.
 */
const PILL: CSSProperties = {
  padding: '10px 20px',
  border: 0,
  borderRadius: 22,
  background: '#f4f4f5',
  color: '#18181b',
  font: '600 15px/24px system-ui, sans-serif',
  textDecoration: 'none',
};

/**
 * Must stay below PILL, which is spread as soon as the module runs.
 */
const SOLID: CSSProperties = { ...PILL, background: '#18181b', color: '#fff' };

const FEATURE: CSSProperties = {
  padding: 14,
  border: '1px solid rgb(24 24 27 / 8%)',
  borderRadius: 16,
  color: 'inherit',
  textAlign: 'start',
  textDecoration: 'none',
};

const QUIET: CSSProperties = { color: '#5f5f68', fontSize: 13 };
/**
 * Lets links take the colour of the text around them instead of the browser's link colour.
 */
const LINK: CSSProperties = { color: 'inherit' };
