import { useEffect, useRef, useState } from 'react';
import { Text, useWindowDimensions, View } from 'react-native';
import { createThemedStyles, font, spacing, useAppTheme } from '@/components/ui';
import { AppImage } from '@/native/AppImage';
import { LockedWebView, type LockedWebViewHandle } from '@/native/LockedWebView';
import { useReducedMotion } from '@/native/motion';
import { useAppState } from '@/native/useAppState';
import { DEFAULT_PET_ICON } from '@/pet/pictures';
import { MIPO_WYDE_HTML } from './mipoWydeScene';
import { useLowWindow } from './useLowWindow';
import { welcomeArtHeight } from './welcomeArtHeight';

export { MIPO_WYDE_CSS, MIPO_WYDE_HTML, MIPO_WYDE_SVG } from './mipoWydeScene';

/** The scene runs out into the page below it. */
const PAGE = MIPO_WYDE_HTML.replace(
  '</style>',
  'svg{-webkit-mask-image:linear-gradient(#000 80%,transparent);mask-image:linear-gradient(#000 80%,transparent)}</style>',
);

/** The pet at sea on its book, or, where room is short, its face beside the name. */
export function MipoWydeWelcome({ compact = false }: { compact?: boolean }) {
  useAppTheme();
  const window = useWindowDimensions();
  const low = useLowWindow();
  const [failed, setFailed] = useState(false);
  if (compact || low || failed) {
    return (
      <View style={[styles.header, styles.row]}>
        <AppImage source={DEFAULT_PET_ICON} accessibilityLabel="珀珀" style={styles.icon} />
        <Text style={styles.name}>澄屿</Text>
      </View>
    );
  }
  return (
    <View style={[styles.header, styles.full]}>
      <View
        accessible
        accessibilityRole="image"
        accessibilityLabel="珀珀乘着书页，在澜水上阅读"
        pointerEvents="none"
        style={{ height: welcomeArtHeight(window) }}
      >
        <Scene onFailed={() => setFailed(true)} />
      </View>
      <Text style={[styles.name, styles.spaced]}>澄屿</Text>
    </View>
  );
}

function Scene({ onFailed }: { onFailed(): void }) {
  useAppTheme();
  const view = useRef<LockedWebViewHandle>(null);
  const inFront = useAppState() === 'active';
  const still = useReducedMotion(true) || !inFront;
  const tell = () => view.current?.setRootAttribute('data-paused', String(still));
  useEffect(tell, [still]);
  return (
    <LockedWebView
      ref={view}
      html={PAGE}
      style={styles.scene}
      onLoad={tell}
      onError={onFailed}
      onProcessGone={onFailed}
    />
  );
}

const styles = createThemedStyles((colors) => ({
  header: { width: '100%', maxWidth: 520, alignSelf: 'center' },
  full: { marginBottom: 20 },
  row: { height: 44, flexDirection: 'row', alignItems: 'center', gap: 10, marginBottom: spacing.md },
  icon: { width: 44, height: 44, borderRadius: 22 },
  name: { color: colors.brandDark, fontSize: 20, lineHeight: 28, fontWeight: font.w_bold },
  spaced: { marginTop: spacing.sm, letterSpacing: 2, textAlign: 'center' },
  scene: { flex: 1 },
}));
