import { Component, type ErrorInfo, Fragment, type ReactNode } from 'react';
import { onRecoverableError, reportNow } from '../core/start/crashReporter';
import { AppSplash } from '../platform/appSplash';
import { CrashCard } from './CrashCard';

interface AppRecoveryProps {
  children: ReactNode;
}

interface AppRecoveryState {
  /** Set while the card is shown. */
  error: string | null;
  /** Number of times that the player has continued after an error. */
  run: number;
}

/**
 * Wraps the whole app. After an error that the app can survive, the player gets a card with a button to continue
 * instead of a blank page. The stores outlive the components, so the table and the balance are still there.
 */
export class AppRecovery extends Component<AppRecoveryProps, AppRecoveryState> {
  override state: AppRecoveryState = { error: null, run: 0 };
  private stopListening?: () => void;

  static getDerivedStateFromError(error: unknown): Partial<AppRecoveryState> {
    const { message } = (error ?? {}) as { message?: unknown };
    return { error: String(message || error || 'Hata') };
  }

  override componentDidMount(): void {
    this.stopListening = onRecoverableError((error) => this.setState({ error }));
  }

  override componentDidCatch(error: unknown, { componentStack }: ErrorInfo): void {
    // If the app fails during its first render, nothing else removes the phone's splash screen.
    AppSplash.hide();
    void reportNow('render', error, componentStack ?? undefined);
  }

  override componentWillUnmount(): void {
    this.stopListening?.();
  }

  private goOn = () => this.setState(({ run }) => ({ error: null, run: run + 1 }));

  override render(): ReactNode {
    if (this.state.error === null) return <Fragment key={this.state.run}>{this.props.children}</Fragment>;
    return <CrashCard onGoOn={this.goOn} />;
  }
}
