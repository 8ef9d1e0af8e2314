import { Component, type ReactNode } from 'react';
import { logError } from '~/bridge/log.ts';

interface ErrorBoundaryProps {
  children: ReactNode;
  /** Stands in for the children after an error in drawing them. */
  fallback: (error: unknown, drawAgain: () => void) => ReactNode;
}

/** Keeps an error in drawing from emptying the whole screen. */
export class ErrorBoundary extends Component<ErrorBoundaryProps, { failed?: { error: unknown } }> {
  override state: { failed?: { error: unknown } } = {};

  static getDerivedStateFromError(error: unknown) {
    return { failed: { error } };
  }

  override componentDidCatch(error: unknown): void {
    logError(error);
  }

  readonly #drawAgain = () => this.setState({ failed: undefined });

  override render(): ReactNode {
    const { failed } = this.state;
    return failed ? this.props.fallback(failed.error, this.#drawAgain) : this.props.children;
  }
}
