/*
 * Catches what the tree below throws while drawing, logs it and shows a page with a restart
 * button. React takes the failed flag from getDerivedStateFromError to draw that page and calls
 * componentDidCatch for the log; the button then clears the flag and raises the counter. Errors in
 * event handlers or in promises do not come this way.
 */
import { Component, type ErrorInfo, Fragment, type ReactNode } from 'react';
import { Pressable, StatusBar, StyleSheet, Text, View } from 'react-native';

type State = { failed: boolean; resets: number };

/**
 * The last line of defence: a failure while drawing replaces the whole app by a page that offers a fresh start. It lies
 * outside every provider, so its colours are its own.
 */
export class RootErrorBoundary extends Component<{ children: ReactNode }, State> {
  override state: State = { failed: false, resets: 0 };

  static getDerivedStateFromError(): Partial<State> {
    // Only the changed field: React merges it into the state, so resets keeps its count.
    return { failed: true };
  }

  override componentDidCatch(error: Error, { componentStack }: ErrorInfo) {
    // Keeps the first three lines that are not blank. A stack of "\n  at Home\n  at Page" becomes
    // "at Home | at Page"; a missing one becomes an empty string.
    const where = (componentStack ?? '')
      .split('\n')
      .map((line) => line.trim())
      .filter(Boolean)
      .slice(0, 3)
      .join(' | ');
    console.error('[fatal] root boundary', error.name, error.message, where);
  }

  /**
   * An arrow function, so that `this` still holds when Stuck calls it as onRestart.
   */
  restart = () => this.setState(({ resets }) => ({ failed: false, resets: resets + 1 }));

  override render() {
    const { failed, resets } = this.state;
    // Nothing inside the children outlives a failure: they are taken down while Stuck shows, and
    // the Fragment that follows has a new key, 0 before the first restart and 1 after it.
    return failed ? <Stuck onRestart={this.restart} /> : <Fragment key={resets}>{this.props.children}</Fragment>;
  }
}

function Stuck({ onRestart }: { onRestart(): void }) {
  return (
    <View style={styles.page}>
      <StatusBar barStyle="dark-content" backgroundColor="#F7F4EE" />
      <View style={styles.card}>
        <Text accessibilityRole="header" style={styles.title}>
          我这边卡住了
        </Text>
        <Text style={styles.text}>刚才那一下我没接住，整个界面停在这里了。抱歉，让你等了。</Text>
        <Text style={styles.text}>点下面的按钮，我从头再来一次，你刚才的进度大多还在。</Text>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="重新来过"
          onPress={onRestart}
          style={({ pressed }) => [styles.button, pressed && styles.pressed]}
        >
          <Text style={styles.buttonText}>重新来过</Text>
        </Pressable>
        <Text style={styles.hint}>要是反复出现，去 设置 → 反馈 发给我，日志会自动带上。</Text>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 20, backgroundColor: '#F7F4EE' },
  card: {
    width: '100%',
    maxWidth: 440,
    gap: 12,
    padding: 24,
    borderWidth: 1,
    borderColor: '#E7E1D6',
    borderRadius: 24,
    backgroundColor: '#FFFFFF',
  },
  title: { fontSize: 22, fontWeight: '800', color: '#2B2A26' },
  text: { fontSize: 15, lineHeight: 23, color: '#4A4840' },
  button: {
    minHeight: 48,
    alignItems: 'center',
    justifyContent: 'center',
    marginTop: 8,
    borderRadius: 14,
    backgroundColor: '#3F7D58',
  },
  pressed: { backgroundColor: '#336546' },
  buttonText: { fontSize: 16, fontWeight: '700', color: '#FFFFFF' },
  hint: { fontSize: 12.5, lineHeight: 18, textAlign: 'center', color: '#78756B' },
});
