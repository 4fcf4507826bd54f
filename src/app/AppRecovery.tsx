import { Component, type ErrorInfo, Fragment, type ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { onRecoverableError, reportNow } from '../core/start/crashReporter';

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
 * What the stores hold outlives the components, so the table and the balance are still there. The card uses nothing that
 * could fail in its turn, the theme included.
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
    void reportNow('render', error, componentStack ?? undefined);
  }

  override componentWillUnmount(): void {
    this.stopListening?.();
  }

  private goOn = () => this.setState(({ run }) => ({ error: null, run: run + 1 }));

  override render(): ReactNode {
    if (this.state.error === null) return <Fragment key={this.state.run}>{this.props.children}</Fragment>;
    return (
      <View style={styles.backdrop} accessibilityViewIsModal aria-modal>
        <View style={styles.panel}>
          <Text style={styles.symbol}>🃏</Text>
          <Text style={styles.title}>Bir sorun oldu</Text>
          <Text style={styles.text}>
            Uygulama beklenmedik bir hatayla karşılaştı. Devam edersen kaldığın yerden sürer; masan ve bakiyen korunur.
          </Text>
          <Pressable
            accessibilityRole="button"
            style={({ pressed }) => [styles.button, pressed && styles.pressed]}
            onPress={this.goOn}
          >
            <Text style={styles.buttonText}>Devam et</Text>
          </Pressable>
        </View>
      </View>
    );
  }
}

const styles = StyleSheet.create({
  backdrop: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 24, backgroundColor: '#121C33' },
  panel: {
    width: '100%',
    maxWidth: 380,
    alignItems: 'center',
    gap: 12,
    padding: 24,
    borderRadius: 20,
    backgroundColor: '#1B2A4A',
  },
  symbol: { fontSize: 44 },
  title: { fontSize: 20, fontWeight: '800', color: '#FFFFFF' },
  text: { fontSize: 15, lineHeight: 22, textAlign: 'center', color: '#CBD5E1' },
  button: {
    alignSelf: 'stretch',
    alignItems: 'center',
    marginTop: 8,
    paddingVertical: 14,
    borderRadius: 14,
    backgroundColor: '#F5A524',
  },
  pressed: { opacity: 0.82 },
  buttonText: { fontSize: 16, fontWeight: '800', color: '#121C33' },
});
