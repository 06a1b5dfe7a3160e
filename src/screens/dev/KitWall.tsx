/*
 * Lays out nine iframes, one row per skin and one column per window size. Each loads the gallery
 * with its skin in the address, so it has its own viewport and its own theme.
 */
import { createElement } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';

/**
 * These go into the kit parameter as they are. None of them is wall, so a frame never opens
 * another wall inside itself.
 */
const SKINS = ['sprout', 'azure-study', 'autumn-runner'];
/**
 * The width also serves as the React key within a row, so two sizes may not share one.
 */
const WINDOWS = [
  { width: 360, height: 740 },
  { width: 390, height: 844 },
  { width: 820, height: 1180 },
];

/** Three skins at three widths, each a window of its own. */
export function KitWall() {
  return (
    <ScrollView contentContainerStyle={styles.wall}>
      {SKINS.map((skin) => (
        <View key={skin} style={styles.row}>
          {WINDOWS.map((size) =>
            createElement('iframe', {
              ...size,
              key: size.width,
              title: `${skin} ${size.width}`,
              src: `/?kit=${skin}`,
              style: { border: 0 },
            }),
          )}
        </View>
      ))}
    </ScrollView>
  );
}

/**
 * Plain StyleSheet is enough, as the wall is drawn outside the theme provider and uses no theme
 * colours.
 */
const styles = StyleSheet.create({ wall: { gap: 24, padding: 24 }, row: { flexDirection: 'row', gap: 24 } });
