import { useNavigation, useRoute } from '@react-navigation/native';
import { useEffect, useMemo, useState } from 'react';
import { ActivityIndicator, ScrollView, Text, View } from 'react-native';
import { SkinWardrobeList, useWardrobeArrangement } from '@/components/pet/SkinWardrobeList';
import { studyPage } from '@/components/pet/wardrobeRoute';
import { useShareMilestone } from '@/components/shareMilestone';
import {
  Button,
  Card,
  createThemedStyles,
  DataState,
  font,
  GlassHeaderScreen,
  HEADER_CONTENT_INSET,
  Icon,
  radius,
  shadow,
  spacing,
  type TabChoice,
  Tabs,
  useAppDialog,
  useAppTheme,
  useResponsiveLayout,
} from '@/components/ui';
import { mergeWardrobeCatalog } from '@/pet/wardrobe';
import {
  createWardrobeRenderDiagnostics,
  timed,
  WARDROBE_TIMINGS,
  type WardrobeDiagnostics,
} from '@/pet/wardrobeDiagnostics';
import { AppThemeGallery } from './AppThemeGallery';
import { useWardrobe } from './useWardrobe';

type Section = 'skins' | 'themes';
type WardrobeParams = { section?: unknown; category?: unknown; previewSkinId?: unknown };

const SECTIONS: readonly TabChoice<Section>[] = [
  { value: 'skins', label: '珀珀装扮', icon: 'shirt-outline' },
  { value: 'themes', label: '色系主题', icon: 'color-palette-outline' },
];
const SHARED_SKIN = 'skin:';
const SAMPLE_MS = 4000;
const SLOW_MS = 400;
/** Two columns of cards look lost on anything wider. */
const MAX_WIDTH = 760;

/** Where the pet changes its outfit and the app its colours. */
export function MipoWardrobeScreen() {
  useAppTheme();
  const navigation = useNavigation();
  const { section, category, previewSkinId } = (useRoute().params ?? {}) as WardrobeParams;
  const { gutter } = useResponsiveLayout();
  const dialog = useAppDialog();
  const [diagnostics] = useState(createWardrobeRenderDiagnostics);
  useVisitDiagnostics(diagnostics);
  const { wardrobe, error, busy, reload, equipSkin, unlockTheme, equipTheme } = useWardrobe(dialog, diagnostics);
  const { share, sharing } = useShareMilestone(dialog);
  const [tab, setTab] = useState<Section>(section === 'themes' ? 'themes' : 'skins');
  useEffect(() => {
    if (section === 'themes') setTab('themes');
  }, [section]);

  // The list has opened the sheet for it by now; taken away, the wish does not open it again when the list comes back.
  const shown = wardrobe !== null;
  useEffect(() => {
    if (shown && previewSkinId) navigation.setParams({ previewSkinId: undefined } as never);
  }, [shown, previewSkinId, navigation]);

  const arrangement = useWardrobeArrangement(category === 'education' ? 'education' : 'all');
  const listed = wardrobe?.catalog.skins;
  const skins = useMemo(
    () => timed(diagnostics, WARDROBE_TIMINGS.merge, () => mergeWardrobeCatalog(listed ?? [])),
    [listed, diagnostics],
  );
  const content = [styles.content, { paddingHorizontal: gutter }];

  function page() {
    if (!wardrobe) {
      return (
        <View style={[content, styles.waiting]}>
          <DataState
            page={{ data: wardrobe, error, reload }}
            loading="正在整理装扮与色系状态…"
            failed="衣柜暂时没有加载出来"
          />
        </View>
      );
    }
    const { pet, catalog, readOnly } = wardrobe;
    const tabs = <Tabs choices={SECTIONS} chosen={tab} onChoose={setTab} />;
    if (tab === 'skins') {
      return (
        <SkinWardrobeList
          skins={skins}
          ownedSkinIds={pet.ownedSkins}
          trialSkinIds={pet.trialSkinIds}
          equippedSkinId={pet.equippedSkinId}
          unlockDates={pet.skinUnlockDates}
          busy={busy || readOnly}
          arrangement={arrangement}
          initialPreviewSkinId={typeof previewSkinId === 'string' ? previewSkinId : undefined}
          headerNotice={
            <>
              {tabs}
              {readOnly ? (
                <View style={styles.readOnly}>
                  <Text style={styles.readOnlyText}>当前展示上次同步的目录，仅供查看；联网刷新后可换装。</Text>
                  <Button label="重新加载" variant="secondary" size="sm" icon="refresh" onPress={reload} />
                </View>
              ) : null}
            </>
          }
          onEquip={equipSkin}
          shareBusySkinId={sharing?.replace(SHARED_SKIN, '') ?? null}
          onShare={({ id, name, description }) =>
            share({
              template: 'badge',
              sourceId: `${SHARED_SKIN}${id}`,
              title: `解锁装扮「${name}」`,
              subtitle: description,
              achievedAt: Date.parse(pet.skinUnlockDates?.[id] ?? ''),
              icon: '🎁',
              mascotSkinId: id,
            })
          }
          onOpenStudy={() => navigation.navigate(...studyPage('wardrobe'))}
          onOpenAchievements={() => navigation.navigate('成就墙')}
          contentContainerStyle={content}
          diagnostics={diagnostics}
        />
      );
    }
    const themes = catalog.appThemes?.items ?? [];
    return (
      <ScrollView showsVerticalScrollIndicator={false} contentContainerStyle={content}>
        {tabs}
        {themes.length > 0 ? (
          <AppThemeGallery
            themes={themes}
            coins={catalog.appThemes?.coins ?? pet.coins}
            readOnly={readOnly}
            busy={busy}
            onUnlock={unlockTheme}
            onEquip={equipTheme}
          />
        ) : (
          <NoThemes />
        )}
      </ScrollView>
    );
  }

  return (
    <GlassHeaderScreen title="装扮与色系" onBack={navigation.goBack}>
      {page()}
      {busy ? <ChangingNote /> : null}
      {dialog.dialog}
    </GlassHeaderScreen>
  );
}

function useVisitDiagnostics(diagnostics: WardrobeDiagnostics | null) {
  useEffect(() => {
    if (!diagnostics) return;
    diagnostics.snapshot('entered');
    const timer = setTimeout(() => diagnostics.snapshot('sample-4s'), SAMPLE_MS);
    return () => {
      clearTimeout(timer);
      diagnostics.snapshot('leaving');
    };
  }, [diagnostics]);
}

/** The sheet that asked for a change is gone by now. Quick answers need no note. */
function ChangingNote() {
  const { colors } = useAppTheme();
  const [slow, setSlow] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setSlow(true), SLOW_MS);
    return () => clearTimeout(timer);
  }, []);
  if (!slow) return null;
  return (
    <View accessibilityLiveRegion="polite" pointerEvents="none" style={styles.changing}>
      <ActivityIndicator size="small" color={colors.brand} />
      <Text style={styles.changingText}>正在更换…</Text>
    </View>
  );
}

function NoThemes() {
  const { colors } = useAppTheme();
  return (
    <Card style={styles.noThemes}>
      <Icon name="cloud-download-outline" size={28} color={colors.brandSoft} />
      <Text style={styles.noThemesTitle}>色系目录暂时不可用</Text>
      <Text style={styles.noThemesText}>联网刷新后会从服务端获取可用色系和权威价格；当前不会在本机猜测或扣币。</Text>
    </Card>
  );
}

const styles = createThemedStyles((colors) => ({
  content: {
    width: '100%',
    maxWidth: MAX_WIDTH,
    alignSelf: 'center',
    paddingTop: HEADER_CONTENT_INSET,
    paddingBottom: spacing.xxxl,
  },
  waiting: { flex: 1, justifyContent: 'center' },
  readOnly: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    padding: spacing.md,
    borderRadius: radius.md,
    backgroundColor: colors.warningTint,
  },
  readOnlyText: { flex: 1, fontSize: font.small, lineHeight: 20, color: colors.inkSoft },
  changing: {
    position: 'absolute',
    bottom: spacing.xxxl,
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'center',
    gap: spacing.sm,
    paddingHorizontal: spacing.lg,
    paddingVertical: spacing.md,
    borderRadius: radius.pill,
    backgroundColor: colors.surface,
    ...shadow.float,
  },
  changingText: { fontSize: font.small, fontWeight: font.w_semibold, color: colors.ink },
  noThemes: { alignItems: 'center', gap: spacing.sm, marginTop: spacing.md },
  noThemesTitle: { fontSize: font.h3, fontWeight: font.w_semibold, color: colors.ink },
  noThemesText: { fontSize: font.small, lineHeight: 21, textAlign: 'center', color: colors.muted },
}));
