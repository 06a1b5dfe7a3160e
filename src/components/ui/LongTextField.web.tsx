import { defaultKeymap, history, historyKeymap } from '@codemirror/commands';
import { EditorState } from '@codemirror/state';
import { EditorView, keymap, placeholder as placeholderText } from '@codemirror/view';
import { useEffect, useRef } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useStableCallback } from '@/core/react';
import type { LongTextFieldProps } from './LongTextField.types';
import { useAppTheme } from './ThemeProvider';
import { spacing } from './theme';

/** Lets the look of the place show through. */
const plain = EditorView.theme({
  '&': { flex: '1', minHeight: '0' },
  '&.cm-focused': { outline: 'none' },
  '.cm-scroller': { fontFamily: 'inherit', lineHeight: 'inherit', overflowY: 'auto' },
  '.cm-content': { padding: `${spacing.md}px ${spacing.xl}px`, caretColor: 'currentColor' },
  '.cm-line': { padding: 0 },
  '.cm-placeholder': { color: 'inherit', opacity: 0.6 },
});

/** A browser lays out the whole text of its own fields with each key. This one knows only the lines in sight. */
export function LongTextField({
  initialText,
  onChangeText,
  placeholder,
  accessibilityLabel,
  style,
}: LongTextFieldProps) {
  useAppTheme();
  const place = useRef<Text>(null);
  const changed = useStableCallback(onChangeText);

  // biome-ignore lint/correctness/useExhaustiveDependencies: only what it begins with counts
  useEffect(() => {
    const view = new EditorView({
      parent: place.current as unknown as HTMLElement,
      state: EditorState.create({
        doc: initialText,
        extensions: [
          // Other line ends are letters like any other: the text stays what it was.
          EditorState.lineSeparator.of('\n'),
          EditorView.lineWrapping,
          EditorView.contentAttributes.of({ 'aria-label': accessibilityLabel, spellcheck: 'true', autocorrect: 'on' }),
          placeholderText(placeholder),
          history(),
          keymap.of([...historyKeymap, ...defaultKeymap]),
          EditorView.updateListener.of(({ docChanged, state }) => {
            if (docChanged) changed(state.doc.toString());
          }),
          plain,
        ],
      }),
    });
    return () => view.destroy();
  }, []);

  return <Text ref={place} style={[styles.field, style]} />;
}

const styles = StyleSheet.create({ field: { flex: 1, minHeight: 0, display: 'flex' } });
