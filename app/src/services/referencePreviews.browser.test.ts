/*
 * Calls the openers directly with a made-up click and observes two results: which window events
 * they fire, and whether the click's default action is left to the browser. Cancelling an event
 * stands for a component that shows the card or task.
 */
import { expect, test } from 'vitest';
import { openBoardItemPreview, openTaskPreview } from './referencePreviews';

/** Clicks a link while handlers cancel some of the events, and returns which events were fired. */
function click(open: typeof openTaskPreview, taken: string[], options: MouseEventInit = {}) {
  const raised: string[] = [];
  // Its `signal` serves as the listener option, so one abort removes all three listeners before
  // the next call.
  const page = new AbortController();
  for (const type of ['board:preview', 'board:locate', 'task:preview'] as const) {
    const hear = (event: CustomEvent<{ id: string }>) => {
      raised.push(`${type} ${event.detail.id}`);
      if (taken.includes(type)) event.preventDefault();
    };
    window.addEventListener(type, hear, page);
  }
  // Without `cancelable`, `preventDefault` would have no effect and each click would seem to be
  // followed.
  const event = new MouseEvent('click', { cancelable: true, ...options });
  open(event, 7);
  page.abort();
  return { raised, isFollowed: !event.defaultPrevented };
}

test('a card opens in a preview, or else on the board', () => {
  expect(click(openBoardItemPreview, ['board:preview'])).toEqual({
    raised: ['board:preview 7'],
    isFollowed: false,
  });
  expect(click(openBoardItemPreview, ['board:locate'])).toEqual({
    raised: ['board:preview 7', 'board:locate 7'],
    isFollowed: false,
  });
});

test('without a preview and a board, the board’s own page opens', async () => {
  let opened = '';
  const stay = (event: NavigateEvent) => {
    event.preventDefault();
    opened = event.destination.url;
  };
  // Has to listen before the click. Cancelling the navigation keeps the test page from being
  // replaced, and its destination is still recorded.
  navigation.addEventListener('navigate', stay, { once: true });
  click(openBoardItemPreview, []);
  await expect.poll(() => opened).toBe(`${location.origin}/board?focus=7`);
});

test('a task opens in a preview, or else its link is followed', () => {
  expect(click(openTaskPreview, ['task:preview']).isFollowed).toBe(false);
  expect(click(openTaskPreview, []).isFollowed).toBe(true);
});

// The empty list of takers matters here: a card click wrongly treated as plain would fire events
// and show up in `raised`.
test.each([{ metaKey: true }, { shiftKey: true }, { button: 1 }])(
  'a click with %o is handled by the browser',
  (options) => {
    for (const open of [openBoardItemPreview, openTaskPreview]) {
      expect(click(open, [], options)).toEqual({ raised: [], isFollowed: true });
    }
  },
);
