/**
 * Holds the built-in thoughts in English and Chinese and turns them into one list for each
 * language. A preset names its scenes by key, and the keys become the labels of the chosen
 * language, which then serve as ordinary tags. Both lists come from the same array, so they agree
 * in ids, order and number of tags, and a thought can be swapped for its translation by id. They
 * are built once, when the module loads.
 */
const SCENES = {
  general: { en: '🧘 General', zh: '🧘 通用' },
  rest: { en: '🛌 Rest', zh: '🛌 躺平' },
  study: { en: '⚡\u{FE0F} Study', zh: '⚡\u{FE0F} 备考' },
  anxiety: { en: '🌪 Anxiety', zh: '🌪 焦虑' },
  work: { en: '💼 Work', zh: '💼 搬砖' },
  social: { en: '🌵 Social', zh: '🌵 社交' },
  anger: { en: '😡 Anger', zh: '😡 愤怒' },
  jobHunt: { en: '💼 Job Hunt', zh: '💼 求职' },
};

/**
 * One entry carries both languages, and the type requires both, so no preset can exist in only one
 * of the lists.
 */
type Preset = {
  /**
   * Must be unique. A stored thought counts as a preset by its id alone, and its translation is
   * looked up by the same id.
   */
  id: string;
  /**
   * The order counts, as the stored tags are compared with these labels joined in sequence. After
   * a change of the order or of a label, stored copies with the old tags look as if the user had
   * edited them, and they are no longer translated.
   */
  scenes: (keyof typeof SCENES)[];
  /**
   * The pair is also a key: a stored record without an id gets the preset's id if both texts match
   * exactly. With a changed text, such old records get an id made from a hash instead.
   */
  en: [neg: string, pos: string];
  zh: [neg: string, pos: string];
};

// Each text must fit into one line under the title. The ids are stored in users' data and must stay.
const PRESETS: Preset[] = [
  {
    id: 'preset-general-mess-up',
    scenes: ['general'],
    en: ['I always mess things up.', 'This one stings, and I can mend one piece of it.'],
    zh: ['我总是把事情搞砸。', '这次确实不好受，不过我可以先补好一处。'],
  },
  {
    id: 'preset-general-lazy',
    scenes: ['general', 'rest'],
    en: ['I’m just lazy.', 'I’m running low today, so a small start counts.'],
    zh: ['我就是懒。', '我今天电量不足，小小地开个头也算数。'],
  },
  {
    id: 'preset-general-late',
    scenes: ['general'],
    en: ['I’m late for everything.', 'Time slips past me, so an alarm can watch it for me.'],
    zh: ['我做什么都迟到。', '时间总是悄悄溜走，那就让闹钟替我盯着。'],
  },
  {
    id: 'preset-study-memory',
    scenes: ['study'],
    en: ['Nothing I read stays in my head.', 'My head is full, and one line on paper is enough.'],
    zh: ['我读什么都记不住。', '脑子已经满了，在纸上留一句话就够了。'],
  },
  {
    id: 'preset-study-hard',
    scenes: ['study'],
    en: ['I’ll never understand this.', 'It is hard, and all I need is the next small step.'],
    zh: ['我永远也搞不懂这个。', '它确实难，我只需要先弄懂下一小步。'],
  },
  {
    id: 'preset-study-comparison',
    scenes: ['study', 'anxiety'],
    en: ['Everyone is miles ahead of me.', 'Comparing hurts, and my own next page is enough.'],
    zh: ['别人都甩开我一大截。', '跟别人比很难受，我翻好自己的下一页就够了。'],
  },
  {
    id: 'preset-work-annoying-task',
    scenes: ['work'],
    en: ['I can’t even do one dull task.', 'It really is dull, and ten minutes will do for now.'],
    zh: ['这么点烦人的事我都做不来。', '它确实烦人，先做十分钟就好。'],
  },
  {
    id: 'preset-work-never-finish',
    scenes: ['work', 'anxiety'],
    en: ['I never finish anything.', 'I start many things, and some of them land.'],
    zh: ['我什么都做不完。', '我开始很多事，其中一些会落地。'],
  },
  {
    id: 'preset-work-criticism',
    scenes: ['work'],
    en: ['They criticised it, so I’m no good.', 'That stung, and it was about the work, not me.'],
    zh: ['被批评了，我真差劲。', '听着确实扎心，但说的是这件事，不是我这个人。'],
  },
  {
    id: 'preset-rest-worthless',
    scenes: ['rest', 'anxiety'],
    en: ['If I’m not useful, I’m worthless.', 'Resting feels uneasy, and I’m worth just as much.'],
    zh: ['没有产出，我就没有价值。', '停下来会心慌，可我的价值一点也没少。'],
  },
  {
    id: 'preset-rest-wasted-day',
    scenes: ['rest'],
    en: ['I wasted the whole day.', 'I’m sad about it, and what is left of the day is mine.'],
    zh: ['我又浪费了一整天。', '是有点可惜，不过剩下的时间还是我的。'],
  },
  {
    id: 'preset-rest-do-nothing',
    scenes: ['rest'],
    en: ['I have no right to do nothing.', 'I’m tired, and doing nothing is how I refill.'],
    zh: ['我没资格什么都不做。', '我累了，什么都不做就是在充电。'],
  },
  {
    id: 'preset-social-said-wrong',
    scenes: ['social', 'anxiety'],
    en: ['I said something stupid again.', 'I still cringe, and one clumsy sentence is allowed.'],
    zh: ['我又说错话了。', '想起来还是尴尬，但说错一句话没关系。'],
  },
  {
    id: 'preset-social-ignored',
    scenes: ['social'],
    en: ['No reply. They’re sick of me.', 'Waiting is hard, and silence can have many reasons.'],
    zh: ['没人回我，一定是嫌我烦。', '等待很难熬，而不回复可以有很多原因。'],
  },
  {
    id: 'preset-social-dont-want-go',
    scenes: ['social'],
    en: [
      'I don’t want to go. I’m a bad friend.',
      'I care about them, and I can ask for another day.',
    ],
    zh: ['我不想去，我真不够朋友。', '我在乎他们，也可以改天再约。'],
  },
  {
    id: 'preset-anxiety-future',
    scenes: ['anxiety'],
    en: [
      'I can’t cope with what’s coming.',
      'The future scares me, and today only asks for today.',
    ],
    zh: ['以后的事我肯定应付不了。', '未来让我害怕，但今天只需要应付今天。'],
  },
  {
    id: 'preset-anxiety-fail',
    scenes: ['anxiety'],
    en: ['I’m going to fail at this.', 'I’m scared, and I can still try a small piece of it.'],
    zh: ['这次我肯定会失败。', '我有点怕，但还是可以先试一小块。'],
  },
  {
    id: 'preset-anxiety-chaos',
    scenes: ['anxiety'],
    en: ['My whole life is a mess.', 'It’s a lot at once, so I’ll start with one corner.'],
    zh: ['我的生活一团糟。', '一下子确实太多了，我先理好一个角落。'],
  },
  {
    id: 'preset-anger-why-me',
    scenes: ['anger'],
    en: ['Why does it always hit me?', 'I’m angry, and I don’t have to carry this alone.'],
    zh: ['为什么倒霉的总是我？', '我很生气，但不必一个人扛着。'],
  },
  {
    id: 'preset-anger-unfair',
    scenes: ['anger'],
    en: ['It’s unfair, and I just take it.', 'It is unfair, and what I do next is up to me.'],
    zh: ['这不公平，我却只会忍着。', '确实不公平，而接下来怎么做由我决定。'],
  },
  {
    id: 'preset-anger-destroy',
    scenes: ['anger'],
    en: [
      'I could smash it all. I’m awful.',
      'This anger is big, and a fast walk can take some of it.',
    ],
    zh: ['气得想砸东西，我真可怕。', '这股火很大，快走一圈能带走一些。'],
  },
  {
    id: 'preset-jobhunt-no-replies',
    scenes: ['jobHunt'],
    en: ['No replies. Nobody wants me.', 'The silence hurts, and my next letter is a new chance.'],
    zh: ['没有回音，根本没人要我。', '没回音很难受，不过下一封又是新的机会。'],
  },
  {
    id: 'preset-jobhunt-interview',
    scenes: ['jobHunt'],
    en: ['I’ll make a fool of myself in there.', 'I’m nervous, and I may bring my notes.'],
    zh: ['面试时我一定会出丑。', '我很紧张，不过可以带着笔记去。'],
  },
  {
    id: 'preset-jobhunt-worth',
    scenes: ['jobHunt'],
    en: ['Without a job I’m nobody.', 'Looking is exhausting, and I’m far more than a job.'],
    zh: ['没有工作，我什么都不是。', '找工作很累人，而我远不只是一份工作。'],
  },
];

/**
 * The function can be called above its declaration because declarations are hoisted, but SCENES
 * and PRESETS are constants and must be initialised before this line.
 */
const REFRAMER_PRESETS_ZH = presetsIn('zh');
const REFRAMER_PRESETS_EN = presetsIn('en');

/**
 * Languages that begin with "zh" use the first list and all others the second. getPresetThoughts
 * hands out deep copies, so callers can't change these shared objects.
 */
export const REFRAMER_PRESET_SETS = { 'zh-CN': REFRAMER_PRESETS_ZH, en: REFRAMER_PRESETS_EN };

function presetsIn(language: 'zh' | 'en') {
  return PRESETS.map(({ id, scenes, [language]: [neg, pos] }) => ({
    id,
    neg,
    pos,
    tags: scenes.map((scene) => SCENES[scene][language]),
  }));
}
