import { Text, View } from 'react-native';
import { EducationOutfitProgressCard } from '@/components/pet/EducationOutfitProgressCard';
import { AppBottomSheet, createThemedStyles, font, radius, spacing, useAppTheme } from '@/components/ui';
import { useLast } from '@/core/react';
import { ownEntry } from '@/core/text';
import { growthStageRows } from '@/pet/careRules';
import { educationLabel } from '@/pet/catalogPolicy';
import { EDUCATION_COLORS } from '@/pet/educationOutfit';
import { type PetStatKey, statInfoContent } from '@/pet/statInfo';
import { SheetSection } from './SheetSection';
import { stageColorAt } from './stageColors';
import type { House } from './useHouse';

type Props = { stat: PetStatKey | null; house: House; onClose(): void };

/** What one of the pet's numbers means, in the rules that hold now. */
export function StatSheet({ stat, house, onClose }: Props) {
  const shown = useLast(stat).last ?? 'exp';
  const { pet, catalog, readOnly } = house;
  const { title, subtitle, sections } = statInfoContent(shown, pet, catalog);
  // The card above has said already what an education is.
  const told = shown === 'education' ? sections.filter((section) => section.title !== '是什么') : sections;
  return (
    <AppBottomSheet
      visible={stat !== null}
      title={title}
      subtitle={subtitle}
      spoken={{ close: `关闭${title}说明`, backdrop: `关闭${title}说明` }}
      onClose={onClose}
      contentStyle={{ gap: spacing.md }}
    >
      {shown === 'education' ? (
        <>
          <EducationOutfitProgressCard
            pet={pet}
            catalog={catalog}
            readOnly={readOnly}
            showStudyAction
            onBeforeOpen={onClose}
          />
          <EducationLadder house={house} />
        </>
      ) : null}
      {shown === 'stage' ? <GrowthStages house={house} /> : null}
      {told.map((section) => (
        <SheetSection key={section.title} {...section} />
      ))}
    </AppBottomSheet>
  );
}

function GrowthStages({ house: { pet, catalog } }: { house: House }) {
  const { colors } = useAppTheme();
  return (
    <View>
      {growthStageRows(catalog, pet.level).map(({ label, minLevel, maxLevel, current }, index) => {
        const color = stageColorAt(index, colors);
        return (
          <View key={label} style={[styles.stage, current && styles.currentStage]}>
            <View style={[styles.dot, { backgroundColor: color }]} />
            <Text style={[styles.stageLabel, { color }]}>{label}</Text>
            <Text style={styles.levels}>{`Lv.${minLevel}–${maxLevel}`}</Text>
            {current ? <Text style={[styles.now, { color }]}>当前</Text> : null}
          </View>
        );
      })}
    </View>
  );
}

function EducationLadder({ house: { pet, catalog } }: { house: House }) {
  const { colors } = useAppTheme();
  const levels = catalog.policy?.educationOrder ?? [];
  return (
    <View style={{ gap: spacing.sm }}>
      <Text accessibilityRole="header" style={styles.heading}>{`学业阶段 · 共 ${levels.length} 级`}</Text>
      <View style={styles.chips}>
        {levels.map((level) => {
          const { ink, tint } = ownEntry(EDUCATION_COLORS, level) ?? { ink: colors.ink, tint: colors.surface };
          const current = level === pet.education;
          return (
            <Text
              key={level}
              style={[
                styles.chip,
                { color: ink, backgroundColor: tint, borderColor: current ? ink : tint },
                current && styles.currentChip,
              ]}
            >
              {`${educationLabel(catalog, level)}${current ? ' · 当前' : ''}`}
            </Text>
          );
        })}
      </View>
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  stage: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    minHeight: 42,
    paddingHorizontal: spacing.md,
    borderRadius: radius.md,
  },
  currentStage: { backgroundColor: colors.cardTint },
  dot: { width: 10, height: 10, borderRadius: 5 },
  stageLabel: { fontSize: font.body, fontWeight: font.w_semibold },
  levels: { flex: 1, fontSize: font.small, color: colors.muted },
  now: { fontSize: font.small, fontWeight: font.w_bold },
  heading: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.ink },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  chip: {
    paddingHorizontal: spacing.md,
    paddingVertical: 6,
    borderWidth: 1,
    borderRadius: radius.md,
    overflow: 'hidden',
    fontSize: font.small,
  },
  currentChip: { fontWeight: font.w_bold },
}));
