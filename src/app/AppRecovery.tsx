import { Component, type ErrorInfo, Fragment, type ReactNode } from 'react';
import { onRecoverableError, reportNow } from '../core/start/crashReporter';
import { AppSplash } from '../platform/appSplash';
import { RecoveryCard } from './RecoveryCard';

interface AppRecoveryProps {
  children: ReactNode;
}

interface AppRecoveryState {
  /** Set while the card shows. */
  error: string | null;
  /** Grows each time the player goes on, so that the app's components start anew. */
  run: number;
}

/**
 * Stands around the whole app: when a screen fails, the player gets a card that offers to go on in place of a blank page.
 * What the stores hold outlives the components, so the table and the balance are still there.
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
    // An app that fails before it stands has nobody else to take the launch screen off the card.
    AppSplash.hide();
    void reportNow('render', error, componentStack ?? undefined);
  }

  override componentWillUnmount(): void {
    this.stopListening?.();
  }

  private goOn = () => this.setState(({ run }) => ({ error: null, run: run + 1 }));

  override render(): ReactNode {
    if (this.state.error === null) return <Fragment key={this.state.run}>{this.props.children}</Fragment>;
    return <RecoveryCard onGoOn={this.goOn} />;
  }
}
