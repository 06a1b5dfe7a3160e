import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';

/** In one record, since in a browser `paddingTop` of a style sheet loses against a `padding` given while drawing. */
export const merged = (own: ViewStyle, given: StyleProp<ViewStyle>) => StyleSheet.flatten([own, given]);
