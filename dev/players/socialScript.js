// @ts-nocheck: it only knows what the site puts into the page.
/* Stands in for the script of the social site, which draws one post when it is asked to. */
window.twttr = {
  widgets: {
    async createTweet(id, place, { theme, lang }) {
      const frame = document.createElement('iframe');
      frame.src = `https://platform.twitter.com/embed/Tweet.html?${new URLSearchParams({ id, theme, lang })}`;
      frame.title = 'X Post';
      frame.style.cssText = 'width: 100%; height: 260px; border: 0';
      place.append(frame);
      return frame;
    },
  },
};
