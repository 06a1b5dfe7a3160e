import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { useEffect, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { Chip, GlassHeaderScreen, HEADER_CONTENT_INSET, Screen, spacing } from '@/components/ui';
import { AppAlertHost } from '@/components/ui/AppAlert';
import { DEFAULT_THEME_ID, SKIN_VISUAL_THEMES } from '@/components/ui/skins';
import { AppThemeProvider, useAppTheme } from '@/components/ui/ThemeProvider';
import { createThemedStyles } from '@/components/ui/theme';
import { AuthContext, type AuthContextValue } from '@/session/authContext';
import { KitLayers } from './KitLayers';
import { KitPieces } from './KitPieces';

const WIDTHS = [360, 390, 834];
const SKINS = [DEFAULT_THEME_ID, ...Object.keys(SKIN_VISUAL_THEMES).filter((id) => id !== DEFAULT_THEME_ID)];

/** A theme belongs to an account, so the kit has one of its own. */
const session = { token: 'kit', user: { id: 'kit' } } as AuthContextValue;

const Stack = createNativeStackNavigator();

/**
 * The kit's living documentation, in development and in the browser only: `?kit` shows every piece in every state at
 * three widths, `?kit=azure-study` one page in the colours of a skin. Pressed, hovered and focused states are found by
 * doing it.
 */
export function KitScreen() {
  const skin = new URLSearchParams(globalThis.location.search).get('kit');
  return (
    <SafeAreaProvider>
      <AuthContext value={session}>
        <AppThemeProvider>
          {skin ? <KitPage skin={skin} /> : <KitBoard />}
          <AppAlertHost />
        </AppThemeProvider>
      </AuthContext>
    </SafeAreaProvider>
  );
}

/** Frames of their own, because a layout follows its window. */
function KitBoard() {
  useAppTheme();
  const [skin, setSkin] = useState(DEFAULT_THEME_ID);
  return (
    <View style={styles.board}>
      <ScrollView horizontal style={styles.skins} contentContainerStyle={styles.skinRow}>
        {SKINS.map((id) => (
          <Chip key={id} label={id} selected={id === skin} onPress={() => setSkin(id)} />
        ))}
      </ScrollView>
      <ScrollView horizontal contentContainerStyle={styles.frames}>
        {WIDTHS.map((width) => (
          <iframe
            key={width}
            title={`${width}`}
            src={`?kit=${skin}`}
            style={{ width, height: '100%', border: 0, borderRadius: 12 }}
          />
        ))}
      </ScrollView>
    </View>
  );
}

function KitPage({ skin }: { skin: string }) {
  const { adoptAuthoritativePetState } = useAppTheme();
  useEffect(() => adoptAuthoritativePetState({ equippedAppThemeId: skin }), [adoptAuthoritativePetState, skin]);
  return (
    <NavigationContainer>
      <Stack.Navigator screenOptions={{ headerShown: false }}>
        <Stack.Screen name="kit" component={KitContents} />
      </Stack.Navigator>
    </NavigationContainer>
  );
}

function KitContents() {
  const { themeId } = useAppTheme();
  return (
    <GlassHeaderScreen title="组件一览" eyebrow={themeId} onBack={() => globalThis.history.back()}>
      <Screen contentStyle={styles.contents}>
        <KitPieces />
        <KitLayers />
      </Screen>
    </GlassHeaderScreen>
  );
}

const styles = createThemedStyles((colors) => ({
  board: { flex: 1, backgroundColor: colors.brandTintStrong },
  skins: { flexGrow: 0 },
  skinRow: { gap: spacing.sm, padding: spacing.md },
  frames: { gap: spacing.lg, paddingHorizontal: spacing.md, paddingBottom: spacing.md },
  contents: { gap: spacing.xxl, paddingTop: HEADER_CONTENT_INSET },
}));
