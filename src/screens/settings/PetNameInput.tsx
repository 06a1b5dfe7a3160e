import { Text, View } from 'react-native';
import { createThemedStyles, font, radius, TextField, useAppTheme } from '@/components/ui';

type PetNameInputProps = { value: string; onChangeText(text: string): void };

/** The field for the pet's name. While it is empty, the name that the pet has anyway shines through. */
export function PetNameInput({ value, onChangeText }: PetNameInputProps) {
  useAppTheme();
  return (
    <View>
      <TextField
        value={value}
        onChangeText={onChangeText}
        maxLength={2}
        autoFocus
        accessibilityLabel="搭子名字"
        accessibilityHint="限两个字，默认叫珀珀"
        boxStyle={styles.box}
        inputStyle={styles.input}
      />
      {value === '' ? (
        // Not a placeholder, which would be read out as if the field held it.
        <View aria-hidden importantForAccessibility="no-hide-descendants" style={styles.over}>
          <Text style={styles.name}>珀珀</Text>
        </View>
      ) : null}
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  box: { minHeight: 52, borderRadius: radius.md },
  input: { fontSize: 18, textAlign: 'center' },
  over: {
    position: 'absolute',
    top: 0,
    right: 0,
    bottom: 0,
    left: 0,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
  name: { fontSize: 18, fontWeight: font.w_regular, color: colors.faint },
}));
