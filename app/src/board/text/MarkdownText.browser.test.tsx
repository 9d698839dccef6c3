/*
 * Renders texts in a real browser and checks the elements, words, sizes and reported clicks that
 * come out. Each test gets its container from `show`, which builds the components from the shared
 * options. Ordinary notes must keep their signs, while real Markdown still has to work, and huge
 * texts must stay quick. The mocks are shared by all tests and not reset here, so the checkbox
 * tests look at the last call only.
 */
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { normalizeBulletText } from '../../records/card/bulletText';
import { createMarkdownComponents } from './createMarkdownComponents';
import { MarkdownText } from './MarkdownText';

const onShowImagePreview = vi.fn();
const onToggleTask = vi.fn();
const options = { itemId: 7, onShowImagePreview };

/** Longer than the part of a text that is rendered at once. */
const LARGE = `data:image/png;base64,${'AbcD'.repeat(9000)}`;

/**
 * `more` is spread last, so it adds to the shared options or replaces them. A test may call this
 * several times, and each call returns its own container.
 */
async function show(text: string, more = {}) {
  const components = createMarkdownComponents({ ...options, ...more });
  const { container } = await render(<MarkdownText components={components}>{text}</MarkdownText>);
  return container;
}

// Each row is a text and a selector that has to match. The table is built while the module loads,
// which works with `DOT` further down only because function declarations are hoisted.
test.each([
  ['a web page', '[A](https://a.example/p)', 'a[href="https://a.example/p"][rel*=noopener]'],
  ['a note of another program', '[A](obsidian://open?x=1)', 'a[href^="obsidian://"]'],
  ['a bare address in a text', 'https://a.example', 'a[target=_blank]'],
  ['a card', '[A](tavrin://board/5)', 'a[data-reference-kind=board]'],
  ['a task', '[*A*](/brain-dump?task=5)', 'a[data-reference-kind=task]'],
  ['a script', '[A](javascript:alert(1))', 'span'],
  ['a script with an encoded letter', '[A](java&#115;cript:alert(1))', 'span'],
  ['a picture', '![A](https://a.example/a.png)', 'img[src^=https][referrerpolicy=no-referrer]'],
  ['a picture in the text', `![A](${DOT()})`, `img[src="${DOT()}"]`],
  ['a large picture in the text', `![A](${LARGE})`, `img[src="${LARGE}"]`],
  ['a picture of another kind', '![A](data:text/html,x)', 'img:not([src])'],
])('a text may lead to %s', async (_what, text, selector) => {
  const container = await show(text);
  expect(container.querySelector(selector)).not.toBeNull();
  // Checked for every row, not just for the scripts.
  expect(container.querySelector('[href^=javascript]')).toBeNull();
});

test('HTML in a text is shown as it was written', async () => {
  const html =
    '<img src=x onerror="window.ran = 1">\n\n<script>ran = 1</script> **a** <b onclick=x>';
  const container = await show(html);
  expect(container).toHaveTextContent('<img src=x onerror="window.ran = 1">');
  // None of the tags may become an element, while the bold mark between them still has to work.
  expect(container.querySelector('img, script, b')).toBeNull();
  expect(container.querySelector('strong')).not.toBeNull();
});

// Markdown would normally swallow these words: as the target of a reference, the language of a
// fence, the line under a heading or the sign of a quotation.
test.each([
  ['[Anna]: yes\n[Bob]: no', ['[Anna]: yes', '[Bob]: no']],
  ['> [todo]: <call home>', ['[todo]: <call home>']],
  ['```buy milk', ['buy milk']],
  ['~~~milk and\neggs\n~~~', ['milk and', 'eggs']],
  ['|a|\n|-|\n|b|c|', ['a', 'b', 'c']],
  ['[](https://a.example/p)', ['https://a.example/p']],
  ['- >500 € no\n- <500 € yes', ['>500 € no', '<500 € yes']],
  ['U2F?*gv\nZT/*!C', ['U2F?*gv', 'ZT/*!C']],
  ['in C:\\photos\\\nand D:', ['in C:\\photos\\']],
  ['Tea\n===\nMilk', ['===']],
  ['wifi\n>xK7&lt;*a*\nguests\n*Om%AU7w', ['>xK7&lt;*a*', '*Om%AU7w']],
])('all words of %j are shown', async (text, words) => {
  const container = await show(text);
  for (const word of words) expect(container).toHaveTextContent(word);
});

test.each([
  'Mon 10~12, Tue 14~16',
  '5*3*2 cm, *31# and *21*0170#, *135*2*1# balance, mv *.jpg pics_*.jpg',
  'edit __init__.py and a/_draft_/b, o_O and -_- and ^_^',
  'if __name__ == "__main__":',
  '# of guests: 12',
  'Don`t call Tom, he`s ill ¯\\_(ツ)_/¯ J]R\\"ZF ^\\d+\\.\\d+$',
  '>5 people: book a table',
  '>_< or *_* and (*) or (*)',
  'Call [Anna](mother) and ![Tom](plumber)',
  'on \\\\nas\\photos and C:\\!new\\_old',
  'the keys v4t/<^_n5q-n<_]p^S, *c2N(*|]W9$, (`L7"zW`z6@, W5\\`}(C\\*, &amp;t=*8* and <K$@5EP8>#',
])('%s is shown with all its signs', async (text) => {
  // Compares the whole text, so a single lost or added sign fails. In the first row, for example,
  // the two tildes could be taken for a pair that strikes out the words between them.
  expect((await show(text)).textContent).toBe(text);
});

test('marks around whole words still count', async () => {
  const container = await show(
    '**重点**是 (**Tavrin**\'s "*a* `b`"), ~~c~~. 2*3 [d](https://a.example) 4*5',
  );
  expect(container).toHaveTextContent('重点是 (Tavrin\'s "a b"), c. 2*3 d 4*5');
  // Two bold parts and one each of emphasis, code, deletion and link make six. The stars in 2*3
  // and 4*5 must not add another.
  expect(container.querySelectorAll('strong, em, code, del, a')).toHaveLength(6);
});

test.each([
  ['def f(x):\n    """\n    >>> f(1)\n    """\n\n    for a in x:\n        # a * b\n        g(a)'],
  ['web:\n  ports:\n      - 80:80\n      - 443\n  more:\n    - a'],
  ['app/\n  src/\n    a.ts\n    b.ts\n\n  c.md'],
  ['- run:\n    a:   1', 'run:\n  a:   1'],
])('code without a fence keeps its indents: %j', async (code, shown = code) => {
  // A selection turns into text as it is laid out, with its line breaks and indents, which
  // `textContent` would not prove. `shown` equals the code unless a row gives its own, as the last
  // one does, where the list mark is gone.
  getSelection()?.selectAllChildren(await show(normalizeBulletText(code)));
  expect(String(getSelection())).toBe(shown);
});

test('a plus stays apart from a minus, and a footnote keeps its star', async () => {
  const lists = (await show('+ cheap\n- far away\n* in May')).querySelectorAll('ul');
  // Each change of the sign starts a new list, hence three. The computed style puts its own quotes
  // around a marker that is a string.
  const markers = Array.from(lists, (list) => getComputedStyle(list).listStyleType);
  expect(markers).toEqual(['"+ "', 'disc', '"* "']);
});

test.each([
  ['3. May dentist\n12. May rent\n5. June Oslo', [3, 12, 5]],
  ['1. tea\n1. milk\n1. eggs', [0, 0, 0]],
])(
  'the numbers of %j are shown as they were written, unless all are equal',
  async (text, values) => {
    const items = (await show(text)).querySelectorAll('li');
    // `value` is 0 for an item without that attribute, so the zeros mean that the browser does the
    // counting.
    expect(Array.from(items, ({ value }) => value)).toEqual(values);
  },
);

test('the address of a link may stand at the end of a text', async () => {
  // The counterpart of `[Anna]: yes` above: a real address makes the line a definition, which is
  // hidden.
  const container = await show('[A][1]\n\n[1]: https://a.example/p');
  expect(container.querySelector('a[href="https://a.example/p"]')).toHaveTextContent('A');
  expect(container).not.toHaveTextContent('[1]');
});

test('line breaks stay, also in bold text and with the line ends of Windows', async () => {
  // The height of a single line, so that the difference below is that of the two added lines.
  const one = (await show('a')).getBoundingClientRect().height;
  for (const text of ['a\nb\nc', '**a\nb\nc**', 'a\r\nb\r\nc', 'a\rb\rc']) {
    const { height } = (await show(text)).getBoundingClientRect();
    // Two more lines of 22 pixels make 44. The precision of -1 allows a deviation of less than 5.
    expect(height - one, text).toBeCloseTo(2 * 22, -1);
  }
});

test('a pasted list keeps its levels', async () => {
  const container = await show(
    normalizeBulletText('1. 1\n\t• 2\n\t\t• 3\n\t\t\t• [ ] 4\n\n\t\t\t• 4\n2. 1'),
  );
  // Both items called 4 are on the fourth level. Their tabs could also be read as the indent of a
  // code block, which the last check rules out.
  expect(container.querySelectorAll('li li li li')).toHaveLength(2);
  expect(container.querySelectorAll('ol > li')).toHaveLength(2);
  expect(container.querySelector('code')).toBeNull();
});

test.each([
  ['2026. A good year', '2026.'],
  ['15000. The price\n1. The next', '15001.'],
])('a list leaves enough room for the numbers of %j', async (text, number) => {
  const container = await show(text);
  const { paddingInlineStart } = getComputedStyle(container.querySelector('ol') as Element);
  // Measures how wide the number is in the list's surroundings. The marker stands in the padding
  // and would be cut off or stick out if that were narrower.
  const probe = container.appendChild(document.createElement('span'));
  probe.textContent = number;
  expect(Number.parseFloat(paddingInlineStart)).toBeGreaterThan(probe.offsetWidth);
});

/** A picture of a single pixel. */
function DOT() {
  return 'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7';
}

test('a ticked checkbox reports its line as it was written', async () => {
  const text = 'x\n\n- [ ] **Milk** and [tea](https://a.example)\n  - [x] green\n- plain';
  await show(text, { onToggleTask });
  // The box is found by its rendered label, but the text is reported with its marks. The boolean
  // is the state before the click: false for `[ ]`, true for `[x]`.
  await page.getByRole('checkbox', { name: 'Milk and tea' }).click();
  expect(onToggleTask).toHaveBeenLastCalledWith(
    7,
    '**Milk** and [tea](https://a.example)',
    false,
    3,
  );
  await page.getByRole('checkbox', { name: 'green' }).click();
  expect(onToggleTask).toHaveBeenLastCalledWith(7, 'green', true, 4);
});

/**
 * Long enough to show when the work grows faster than the text. The row of pictures has 50,000 × 2
 * + 50,000 × 4 = 300,000 characters.
 */
const half = 50_000;
test.each([
  ['nested quotations', '>'.repeat(half)],
  ['nested lists', '1. '.repeat(half)],
  ['marks that are almost a divider', `${'* '.repeat(half)}a`],
  ['nested emphasis', '*a **a '.repeat(half / 10) + 'b** b* '.repeat(half / 10)],
  ['nested pictures', '!['.repeat(half) + '](a)'.repeat(half)],
  ['many unfinished entities', `https://a.example/${'&a;'.repeat(half)}`],
  ['table rows without cells', `${'a|'.repeat(500)}\n${'-|'.repeat(500)}\n${'|\n'.repeat(2000)}`],
  ['brackets', '['.repeat(half) + ']'.repeat(half)],
])('a text of %s is shown soon', { timeout: 10_000 }, async (_what, text) => {
  const container = await show(text);
  // Limits the nesting, too: 50,000 quotation signs may give fewer than 5,000 elements. The equal
  // length below means that no sign got lost on the way.
  expect(container.querySelectorAll('*').length).toBeLessThan(text.length / 10);
  expect(container.textContent).toHaveLength(text.length);
});

test('texts and fields switch off the ligatures that make long rows of brackets slow', async () => {
  // A plain field without any Markdown, since the style has to hold for fields as well.
  const { container } = await render(<textarea />);
  for (const element of [await show('['), container.querySelector('textarea')]) {
    expect(getComputedStyle(element as Element).fontVariantLigatures).toBe('no-contextual');
  }
});

test('only the visible part of a long text is rendered, and its checkboxes still report the right lines', async () => {
  const text = `${'- word\n'.repeat(3000)}- [ ] last`;
  const container = await show(text, { onToggleTask });
  // The text has 3,001 items, so fewer than 2,000 proves that a part was left out.
  expect(container.querySelectorAll('li').length).toBeLessThan(2000);
  // The checkbox is in the last part, which has to come into view before it can be found and
  // clicked.
  container.lastElementChild?.scrollIntoView({ block: 'end' });
  await page.getByRole('checkbox', { name: 'last' }).click();
  // 3,000 lines come before it, so its number has to count from the start of the whole text and
  // not of the rendered part.
  expect(onToggleTask).toHaveBeenLastCalledWith(7, 'last', false, 3001);
});
