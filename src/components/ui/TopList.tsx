import { FlashList, type FlashListProps, type FlashListRef } from '@shopify/flash-list';
import { type ReactElement, type Ref, useMemo } from 'react';
import { RefreshControl, View } from 'react-native';
import { useBusyAction } from '@/core/react';
import { HEADER_CONTENT_INSET } from './AppHeader';
import { dragToHideKeyboard } from './dragToHideKeyboard';
import { useResponsiveLayout } from './responsive';
import { useAppTheme } from './ThemeProvider';
import { spacing } from './theme';

export type { FlashListRef as TopListRef } from '@shopify/flash-list';

export type TopListProps<T> = Omit<
  FlashListProps<T>,
  | 'maintainVisibleContentPosition'
  | 'horizontal'
  | 'ListHeaderComponent'
  | 'ListEmptyComponent'
  | 'onRefresh'
  | 'refreshing'
  | 'contentContainerStyle'
> & {
  keyExtractor(item: T, index: number): string;
  /** Scrolls with the rows and stands above them. */
  header?: ReactElement | null;
  /** Takes the place of the rows while there are none. */
  empty?: ReactElement | null;
  /** Pulling the list down asks for it; the sign turns until the promise is done. */
  onRefresh?(): Promise<unknown>;
  /** The space between rows. */
  gap?: number;
  /** Where the first thing begins: below the floating header, unless told otherwise. */
  top?: number;
  /** What is left free below the last row. */
  bottom?: number;
  ref?: Ref<FlashListRef<T>>;
};

const STAYS_AT_THE_TOP = { disabled: true } as const;

/** How far beyond what is in sight rows are drawn: as on the phone, where a browser would draw twice as many. */
const DRAWN_BEYOND = 250;

/** The list of a long page. It begins at its top, and only what is in sight is drawn. */
export function TopList<T>({
  header,
  empty,
  onRefresh,
  gap = spacing.md,
  top = HEADER_CONTENT_INSET,
  bottom = spacing.xxxl,
  ...list
}: TopListProps<T>) {
  const { colors } = useAppTheme();
  const { width, contentMaxWidth, gutter } = useResponsiveLayout();
  const { busy, run } = useBusyAction();
  const Space = useMemo(() => () => <View style={{ height: gap }} />, [gap]);
  return (
    <FlashList
      {...dragToHideKeyboard}
      keyboardShouldPersistTaps="handled"
      showsVerticalScrollIndicator={false}
      ItemSeparatorComponent={Space}
      drawDistance={DRAWN_BEYOND}
      {...list}
      maintainVisibleContentPosition={STAYS_AT_THE_TOP}
      ListHeaderComponent={header ? <View style={{ paddingBottom: gap }}>{header}</View> : null}
      ListEmptyComponent={empty}
      refreshControl={
        onRefresh ? (
          <RefreshControl
            refreshing={busy}
            onRefresh={() => void run(onRefresh)}
            progressViewOffset={top}
            colors={[colors.brand]}
            tintColor={colors.brand}
          />
        ) : undefined
      }
      contentContainerStyle={{
        paddingTop: top,
        paddingBottom: bottom,
        // Keeps the rows to a readable width without making the list itself, which scrolls, any narrower.
        paddingHorizontal: gutter + Math.max(0, (width - contentMaxWidth) / 2),
      }}
    />
  );
}
