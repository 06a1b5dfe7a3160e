/*
 * Hosts the component gallery and chooses what to show from the kit parameter of the address. The
 * value wall leads straight to KitWall, while chat, conversation and list become the first route
 * of the stack, and anything else opens KitPage. The stack sits inside the account context and the
 * theme provider, so its pages share one sample account and one theme. KitPage then applies a
 * requested skin after mounting and lets the reader switch skins by hand.
 */
import { createNavigationContainerRef, NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { useEffect } from 'react';
import { Text } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import {
  AppAlertHost,
  AppThemeProvider,
  Button,
  Card,
  createThemedStyles,
  font,
  GlassHeaderScreen,
  HEADER_CONTENT_INSET,
  OptionSelector,
  Screen,
  spacing,
  useAppTheme,
} from '@/components/ui';
import { SKIN_VISUAL_THEMES } from '@/components/ui/skins';
import { AuthContext, type AuthContextValue } from '@/session/authContext';
import { KitChat } from './KitChat';
import { KitControls } from './KitControls';
import { KitConversation } from './KitConversation';
import { KitForms } from './KitForms';
import { KitFoundations } from './KitFoundations';
import { KitLayers } from './KitLayers';
import { KitList } from './KitList';
import { KitQuestions } from './KitQuestions';
import { KitReply } from './KitReply';
import { KitRows } from './KitRows';
import { KitSection } from './KitSection';
import { KitSharing } from './KitSharing';
import { KitSurfaces } from './KitSurfaces';
import { KitVoicePack } from './KitVoicePack';
import { KitWall } from './KitWall';

/** The theme belongs to an account, so the page has one, which no server knows. */
const reader = { accountId: 'kit', user: { id: 'kit' } } as unknown as AuthContextValue;

/**
 * Undefined means that a route takes no parameters. The keys have to match the Stack.Screen names
 * below.
 */
type Pages = { kit: undefined; chat: undefined; conversation: undefined; list: undefined };
const Stack = createNativeStackNavigator<Pages>();
/**
 * Lives outside the components so that KitPage can navigate without receiving a navigation prop.
 * It works once NavigationContainer has mounted with this ref.
 */
const navigation = createNavigationContainerRef<Pages>();
/**
 * The selector needs a key and a label, and the skin's key serves as both. A skin added to the
 * theme table shows up here by itself.
 */
const SKINS = Object.keys(SKIN_VISUAL_THEMES).map((key) => ({ key, label: key }));

/** What the address asks for: a skin, "chat", "conversation", "list" or "wall". */
const address = new URLSearchParams(globalThis.location?.search);
/**
 * Read once when the module loads, so changing the parameter needs a page reload. The fallback
 * keeps it a string for the checks that follow.
 */
const asked = address.get('kit') ?? '';
/**
 * Lists the routes that can be asked for by name. It is typed as plain strings so that includes
 * accepts whatever the address holds, and that check is what justifies the cast to a route name
 * later on.
 */
const PAGES: readonly string[] = ['chat', 'conversation', 'list'];

/**
 * The kit as a living page, in development only: every piece in every state, drawn with the pieces themselves. Open
 * `/?kit` in the browser, `/?kit=azure-study` for a skin and `/?kit=wall` for three skins at three widths.
 */
export function KitScreen() {
  // Returns before any provider is set up, because the wall only draws frames and each frame loads
  // the app with its own providers.
  if (asked === 'wall') return <KitWall />;
  return (
    <SafeAreaProvider>
      <AuthContext value={reader}>
        <AppThemeProvider>
          <AppAlertHost />
          <NavigationContainer ref={navigation} documentTitle={{ enabled: false }}>
            <Stack.Navigator
              initialRouteName={PAGES.includes(asked) ? (asked as keyof Pages) : 'kit'}
              screenOptions={{ headerShown: false, animation: 'none' }}
            >
              <Stack.Screen name="kit" component={KitPage} />
              <Stack.Screen name="chat" component={KitChat} />
              <Stack.Screen name="conversation" component={KitConversation} />
              <Stack.Screen name="list" component={KitList} />
            </Stack.Navigator>
          </NavigationContainer>
        </AppThemeProvider>
      </AuthContext>
    </SafeAreaProvider>
  );
}

/**
 * With ?kit=azure-study the value is not in PAGES, so the stack starts here and the effect applies
 * that skin. The list and chat pages have buttons below, while conversation is reached from the
 * address.
 */
function KitPage() {
  const { themeId, adoptAuthoritativePetState } = useAppTheme();
  // Takes the same path as the effect, so a skin chosen by hand and one from the address end up in
  // the same theme state.
  const wear = (equippedAppThemeId: string) => adoptAuthoritativePetState({ equippedAppThemeId });
  // Waits until after the first render because it changes the provider's state. A later pick by
  // hand stays in place as long as the adopt function keeps its identity, since the effect depends
  // on nothing else.
  useEffect(() => {
    // Page names and unknown values are not keys of the theme table, so they leave the current
    // theme alone.
    if (asked in SKIN_VISUAL_THEMES) adoptAuthoritativePetState({ equippedAppThemeId: asked });
  }, [adoptAuthoritativePetState]);
  return (
    <GlassHeaderScreen title="组件" eyebrow="澄屿的界面">
      <Screen contentStyle={styles.page}>
        <Text style={styles.lead}>每一页都由这些组件画成。改动组件之后，在这里看它的每一种状态。</Text>
        <Card tone="solid">
          <OptionSelector label="配色" options={SKINS} selected={themeId} onSelect={({ key }) => wear(key)} />
        </Card>
        <KitFoundations />
        <KitControls />
        <KitRows />
        <KitForms />
        <KitSurfaces />
        <KitQuestions />
        <KitLayers />
        <KitReply />
        <KitSharing />
        <KitVoicePack />
        <KitSection title="列表" note="从顶部开始，只画看得见的；没来、没有和在路上都有样子。">
          <Button full label="打开长列表" onPress={() => navigation.navigate('list')} />
        </KitSection>
        <KitSection title="对话" note="从最新的一条开始，五千条也一样轻。">
          <Button full label="打开对话列表" onPress={() => navigation.navigate('chat')} />
        </KitSection>
      </Screen>
    </GlassHeaderScreen>
  );
}

/**
 * The top padding makes room for the header of GlassHeaderScreen, so the first line does not start
 * beneath it.
 */
const styles = createThemedStyles((colors) => ({
  page: { gap: spacing.md, paddingTop: HEADER_CONTENT_INSET },
  lead: { color: colors.inkSoft, fontSize: font.small, lineHeight: 20 },
}));
