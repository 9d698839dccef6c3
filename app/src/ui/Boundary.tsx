import { Component, type ErrorInfo, type ReactNode } from 'react';

type BoundaryProps = {
  children: ReactNode;
  /** What to show after an error instead of the children. `retry` shows the children again. */
  fallback?: (error: unknown, retry: () => void) => ReactNode;
};

type State = { failure: { error: unknown } | null };

/** Catches errors while its children render, so that the rest of the page goes on working. */
export class Boundary extends Component<BoundaryProps, State> {
  override state: State = { failure: null };

  static getDerivedStateFromError(error: unknown): State {
    return { failure: { error } };
  }

  override componentDidCatch(error: unknown, { componentStack }: ErrorInfo) {
    console.error('Uncaught error:', error, componentStack);
  }

  override render() {
    const { failure } = this.state;
    if (!failure) return this.props.children;
    return this.props.fallback?.(failure.error, () => this.setState({ failure: null }));
  }
}
