import { useState } from 'react';
import { View } from 'react-native';
import { PickerModal } from './PickerModal';
import type { PickerOption } from './pickerOptions';
import { SelectorRow } from './SelectorRow';
import { useAppTheme } from './ThemeProvider';
import { createThemedStyles } from './theme';

type OptionSelectorProps = {
  label: string;
  title?: string;
  options: readonly PickerOption[];
  selected: string;
  onSelect(option: PickerOption): void;
  disabled?: boolean;
  placeholder?: string;
  /** Two of them stand side by side. */
  compact?: boolean;
};

/** A line of a form with the choice that it opens. */
export function OptionSelector({
  label,
  title = `选择${label}`,
  options,
  selected,
  onSelect,
  disabled,
  placeholder = '请选择',
  compact = false,
}: OptionSelectorProps) {
  useAppTheme();
  const [open, setOpen] = useState(false);
  const find = (key: string) => options.find((option) => option.key === key);
  return (
    <View style={compact && styles.compact}>
      <SelectorRow
        last
        label={label}
        value={find(selected)?.label ?? placeholder}
        disabled={disabled}
        onPress={() => setOpen(true)}
      />
      <PickerModal
        visible={open}
        title={title}
        options={options}
        selected={selected}
        variant={compact ? 'chips' : 'grid'}
        onClose={() => setOpen(false)}
        onSelect={(key) => {
          const option = find(key);
          if (option && !option.disabled) onSelect(option);
        }}
      />
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  compact: {
    flexGrow: 1,
    flexBasis: '45%',
    minWidth: 130,
    paddingHorizontal: 10,
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: 16,
  },
}));
