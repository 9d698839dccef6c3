/** The activities of the energy menu's sample while the page's own texts have not arrived. */
export const BUILT_IN_ACTIVITIES = {
  'zh-CN': [
    { text: '喝一杯水', sub: '慢慢喝，感觉它流下去' },
    { text: '深呼吸三次', sub: '呼气比吸气长一点' },
    { text: '伸个大懒腰', sub: '手举高，像刚睡醒的猫' },
    { text: '收走桌上的三样东西', sub: '只要三样，多了不算' },
    { text: '听一首喜欢的歌', sub: '从头听到尾，别的先不做' },
    { text: '去窗边看看', sub: '找到离你最远的那样东西' },
    { text: '做五个深蹲', sub: '慢一点，扶着桌子也行' },
    { text: '用冷水洗把脸', sub: '冷水会让你清醒一点' },
  ],
  en: [
    { text: 'Drink a glass of water', sub: 'Slowly, and feel it go down' },
    { text: 'Take three deep breaths', sub: 'Breathe out longer than in' },
    { text: 'Have a big stretch', sub: 'Arms up, like a cat after a nap' },
    { text: 'Put away three things', sub: 'Only three from your desk' },
    { text: 'Play a song you love', sub: 'All of it, and nothing else meanwhile' },
    { text: 'Look out of the window', sub: 'Find the thing that is farthest away' },
    { text: 'Do five squats', sub: 'Slowly. You may hold on to the desk' },
    { text: 'Wash your face', sub: 'Cold water wakes you up a little' },
  ],
};
