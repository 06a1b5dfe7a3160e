import { View } from 'react-native';
import { AppBottomSheet, RadioRow } from '@/components/ui';
import type { PetProfile } from '@/contracts/pet';
import { LIMITED_TITLE, shownTitleKey } from './titles';

type Props = {
  visible: boolean;
  pet: PetProfile;
  saving: boolean;
  onSelect(key: string | null): void;
  onClose(): void;
};

/** Which of the titles that were earned is on display. */
export function TitleChooser({ visible, pet, saving, onSelect, onClose }: Props) {
  const { limitedTitleKeys = [] } = pet;
  const shown = shownTitleKey(pet);
  return (
    <AppBottomSheet
      visible={visible}
      title="佩戴限定称号"
      subtitle="称号属于你的纪念权益；切换或暂不佩戴都不会失去它。"
      spoken={{ close: '关闭称号管理', backdrop: '关闭称号管理' }}
      onClose={onClose}
    >
      <View role="radiogroup">
        <RadioRow
          title="暂不佩戴"
          subtitle="只隐藏展示，称号仍保留在账号中"
          selected={shown === null}
          disabled={saving}
          onPress={() => onSelect(null)}
        />
        {limitedTitleKeys.map((key, index) => (
          <RadioRow
            key={key}
            title={limitedTitleKeys.length > 1 ? `${LIMITED_TITLE} ${index + 1}` : LIMITED_TITLE}
            subtitle={key === shown ? '当前正在展示' : '点击后在搭子页和小屋展示'}
            selected={key === shown}
            disabled={saving}
            last={index === limitedTitleKeys.length - 1}
            onPress={() => onSelect(key)}
          />
        ))}
      </View>
    </AppBottomSheet>
  );
}
