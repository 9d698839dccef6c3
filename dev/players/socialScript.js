// @ts-nocheck: these names come from the site.
/* Replaces the script of the social site, which shows a post when it is asked to. */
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
