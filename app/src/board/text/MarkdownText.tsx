import { memo, useEffect, useMemo, useState } from 'react';
import ReactMarkdown, { type Components, type Options } from 'react-markdown';
import remarkBreaks from 'remark-breaks';
import remarkGfm from 'remark-gfm';
import { MarkdownSource } from './MarkdownSource';
import { readAsText } from './readAsText';
import { showHiddenWords } from './showHiddenWords';
import { type MarkdownPart, splitMarkdown } from './splitMarkdown';
import { toSafeLink, toSafeSource } from './toSafeLink';
import { useInView } from './useInView';

type MarkdownTextProps = {
  children: string;
  /**
   * Must stay the same object while nothing in it changes, since a new one renders the whole text
   * again.
   */
  components: Components;
};

/**
 * Renders the text of a card or thought. HTML is shown as text. The renderer is large, so only code
 * that loads after the first screen may import this file.
 */
export function MarkdownText({ children: written, components }: MarkdownTextProps) {
  const { text, images } = useMemo(() => setImagesAside(written), [written]);
  const parts = useMemo(() => splitMarkdown(text), [text]);
  return parts.map((part, place) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: a part is nothing but its place in the text.
    <Part key={place} part={part} images={images} components={components} isFirst={!place} />
  ));
}

const Part = memo(function Part({ part, images, components, isFirst }: PartProps) {
  const { ref, inView } = useInView({ enabled: !isFirst });
  const [wasSeen, setSeen] = useState(isFirst);
  useEffect(() => {
    if (inView) setSeen(true);
  }, [inView]);

  if (part.isPlain || !wasSeen) {
    return (
      <div ref={ref} className="whitespace-pre-wrap wrap-anywhere">
        {part.text}
      </div>
    );
  }
  return (
    <MarkdownSource value={part}>
      <ReactMarkdown
        remarkPlugins={PLUGINS}
        remarkRehypeOptions={REHYPE_OPTIONS}
        urlTransform={(address, attribute) =>
          attribute === 'src'
            ? toSafeSource(images[Number(address.match(ASIDE)?.[1])] ?? address)
            : toSafeLink(address)
        }
        components={components}
      >
        {part.text}
      </ReactMarkdown>
    </MarkdownSource>
  );
});

type PartProps = Pick<MarkdownTextProps, 'components'> & {
  part: MarkdownPart;
  images: readonly string[];
  isFirst: boolean;
};

const PLUGINS: Options['remarkPlugins'] = [
  // A single tilde stands between times, as in 10~12.
  [remarkGfm, { singleTilde: false }],
  readAsText,
  showHiddenWords,
  // After it, texts don't know any more how they were written.
  remarkBreaks,
];

const REHYPE_OPTIONS: Options['remarkRehypeOptions'] = {
  handlers: {
    // By default, a line end follows each `<br>`. Paragraphs show line ends here, so there would be two breaks.
    break: () => ({ type: 'element', tagName: 'br', properties: {}, children: [] }),
    // In a list, as against a single node, the blanks at the start of a line stay.
    text: (_, { value }: { value: string }) => [{ type: 'text', value }],
  },
};

/**
 * Replaces pictures inside the text by short numbers, since the renderer would be slow with their many
 * characters.
 */
function setImagesAside(whole: string) {
  const images: string[] = [];
  const text = whole.replace(
    /data:image\/[\w.+-]+;base64,[\w+/=]+/g,
    (image) => `data:image/${images.push(image) - 1}`,
  );
  return { text, images };
}

const ASIDE = /^data:image\/(\d+)$/;
