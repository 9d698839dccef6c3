import type { DragEvent } from 'react';
import { clamp } from '../../utils/clamp';
import { copyElement } from './copyElement';

export type TaskDragImage = {
  text: string;
  done?: boolean;
  /** Shows a copy of the dragged element instead of a card with the text. */
  compact?: boolean;
  belowPointer?: boolean;
};

/** The event at the start of a drag. `currentTarget` is the element that seems to be dragged. */
export type DragStart = Pick<
  DragEvent<HTMLElement>,
  'currentTarget' | 'dataTransfer' | 'clientX' | 'clientY'
>;

/** Sets the picture that the mouse carries while it drags a task. */
export function setTaskDragImage(
  { currentTarget, dataTransfer, clientX, clientY }: DragStart,
  { text, done = false, compact = false, belowPointer = false }: TaskDragImage,
) {
  if (!text || !dataTransfer.setDragImage) return;
  const { left, top, width, height } = currentTarget.getBoundingClientRect();
  if (compact) {
    const copy = copyElement(currentTarget);
    Object.assign(copy.style, { transform: 'none', rotate: 'none', scale: 'none' });
    copy.style.boxShadow = 'none';
    putOutOfSight(copy);
    dataTransfer.setDragImage(
      copy,
      clamp(clientX - left, 0, width),
      clamp(clientY - top, 0, height),
    );
  } else {
    const cardWidth = clamp(width, 180, 360);
    const card = drawCard(currentTarget, text, done, cardWidth);
    putOutOfSight(card);
    const x = clamp(clientX - left, 12, cardWidth - 12);
    dataTransfer.setDragImage(card, x, belowPointer ? -24 : 20);
  }
}

/** The browser takes the picture after the event, and the element must be on the page until then. */
function putOutOfSight(image: HTMLElement) {
  Object.assign(image.style, { position: 'fixed', inset: '0 auto auto -10000px', margin: '0' });
  document.body.append(image);
  requestAnimationFrame(() => image.remove());
}

function drawCard(element: Element, text: string, done: boolean, width: number) {
  const canvas = document.createElement('canvas');
  const context = canvas.getContext('2d');
  if (!context) return canvas;
  canvas.width = width * devicePixelRatio;
  canvas.height = 76 * devicePixelRatio;
  canvas.style.width = `${width}px`;
  context.scale(devicePixelRatio, devicePixelRatio);

  const theme = getComputedStyle(document.documentElement);
  const { backgroundColor, color, fontFamily } = getComputedStyle(element);
  context.font = `500 14px ${fontFamily}`;
  const lines = breakLines(text.replace(/\s+/g, ' ').trim(), (line) => {
    return context.measureText(line).width <= width - 56;
  });

  context.beginPath();
  context.roundRect(0, 0, width, lines.length > 1 ? 68 : 46, 12);
  // Notes are often transparent, so the picture gets an opaque layer first.
  for (const layer of [theme.getPropertyValue('--raised'), backgroundColor]) {
    context.fillStyle = layer;
    context.fill();
  }

  context.beginPath();
  context.roundRect(13, 15, 16, 16, 4);
  context.lineWidth = 1.5;
  if (done) {
    context.fillStyle = theme.getPropertyValue('--done');
    context.fill();
    context.beginPath();
    context.moveTo(17, 23);
    context.lineTo(21, 27);
    context.lineTo(26, 20);
  }
  context.strokeStyle = done ? 'white' : color;
  context.stroke();

  context.fillStyle = color;
  context.textBaseline = 'middle';
  for (const [index, line] of lines.entries()) context.fillText(line, 40, 23 + 22 * index);
  return canvas;
}

/** Breaks a text into two lines at most. It may break at any character, as Chinese has no blanks. */
function breakLines(text: string, fits: (line: string) => boolean): string[] {
  const first = longestFit(text);
  const rest = text.slice(first.length).trimStart();
  if (!rest) return [first];
  return [first, fits(rest) ? rest : `${longestFit(rest, '…')}…`];

  function longestFit(text: string, ending = ''): string {
    let line = '';
    for (const character of text) {
      if (!fits(line + character + ending)) break;
      line += character;
    }
    return line;
  }
}
