export function QuickAdd() {
  return <input aria-label="捕捉一个想法 (Enter)" />;
}
