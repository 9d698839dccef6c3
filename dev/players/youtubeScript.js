// @ts-nocheck: these names come from the site.
/* Replaces the script of the video site, whose players are frames that get commands by messages. */
window.YT = {
  Player: class {
    constructor(place, { videoId, host, playerVars, events = {} }) {
      this.frame = document.createElement('iframe');
      this.frame.src = `${host}/embed/${videoId}?${new URLSearchParams(playerVars)}`;
      this.frame.allow = 'autoplay; fullscreen';
      this.frame.title = 'YouTube video player';
      this.hear = ({ source, data }) => {
        if (source !== this.frame.contentWindow) return;
        if (data.event === 'ready') {
          // Before this event, a player has no functions.
          this.playVideo = () => this.tell('play');
          this.pauseVideo = () => this.tell('pause');
          this.setPlaybackRate = (rate) => this.tell('rate', rate);
          this.getCurrentTime = () => this.state.currentTime;
          this.getDuration = () => this.state.duration;
        }
        this.state = data.state;
        const tell = { ready: 'onReady', state: 'onStateChange', error: 'onError' }[data.event];
        events[tell]?.({ target: this, data: data.code });
      };
      window.addEventListener('message', this.hear);
      place.replaceWith(this.frame);
    }

    tell(order, value) {
      this.frame.contentWindow?.postMessage({ order, value }, '*');
    }

    destroy() {
      window.removeEventListener('message', this.hear);
      this.frame.remove();
    }
  },
};
setTimeout(() => window.onYouTubeIframeAPIReady?.());
