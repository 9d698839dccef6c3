import { Component, type ErrorInfo, type ReactNode } from 'react';

type BoundaryProps = {
  children: ReactNode;
  /** What stands in their place once one of them has broken; `retry` shows them again. */
  fallback?: (error: unknown, retry: () => void) => ReactNode;
};

type State = { failure: { error: unknown } | null };

/** Whatever breaks in here leaves everything around it working. */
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
