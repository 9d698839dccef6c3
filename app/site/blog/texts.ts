/**
 * Holds the blog's words in each language under the same keys, which BlogPage looks up by `lang`.
 * Some keys are put together there: the topic `card` reads `card` for its title and `cardText` for
 * its lead, and `agent` works alike. A new topic therefore needs both keys in both languages. The
 * entries of `agentSteps` also serve as React keys, so they must differ from each other.
 */
export const BLOG_TEXTS = {
  'zh-CN': {
    title: '博客',
    description: '每个版本带来了什么，还有几张可以翻看的卡片。',
    card: '闪卡',
    cardText: '升级时会遇见的话。先读一读，再翻过来看能做什么。',
    turn: '翻过来',
    agent: 'Agent 接入',
    agentText: '让你的 AI 助手读写任务和 Board。怎么连、能看到什么，都由你决定。',
    agentSteps: [
      '在设置里打开「配置 MCP / API」，生成你的访问密钥。它只显示给你看，随时可以停用。',
      '把那里给出的配置交给助手。桌面应用也能离线提供本机的数据。',
      '助手改过的内容会出现在每台设备上。不想再连，停用密钥就好。',
    ],
    guide: 'MCP 说明',
    reference: 'API 文档',
    posts: '新版本',
    all: '全部更新',
    back: '返回博客',
  },
  en: {
    title: 'Blog',
    description: 'What each version brings, and a few cards to turn over.',
    card: 'Flashcards',
    cardText:
      'The words that meet you at a new level. Read one, then turn it over for something to do.',
    turn: 'Turn over',
    agent: 'AI & Agent',
    agentText:
      'Let your AI assistant read and change tasks and the Board. You decide how it connects and what it sees.',
    agentSteps: [
      'Open “Configure MCP / API” in the settings and generate your access key. Only you see it, and you can disable it at any time.',
      'Hand your assistant the configuration that stands there. The desktop application also offers the data of your computer, even offline.',
      'What the assistant changes shows on every device. To end it, disable the key.',
    ],
    guide: 'MCP guide',
    reference: 'API reference',
    posts: 'New versions',
    all: 'All changes',
    back: 'Back to the blog',
  },
};
