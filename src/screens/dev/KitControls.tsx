/*
 * Shows buttons in their variants, states and sizes, and chips in their selected, neutral, icon
 * and plain forms. The buttons go through one helper, and the only state is the chosen subject, so
 * pressing a button changes nothing.
 */
import { useState } from 'react';
import { Button, type ButtonProps, Card, Chip } from '@/components/ui';
import { KitRow, KitSection } from './KitSection';

/**
 * The constant type keeps the literal names, which the variant prop needs; each one yields a row
 * of four buttons.
 */
const VARIANTS = ['primary', 'secondary', 'ghost', 'danger'] as const;
const nothing = () => {};

export function KitControls() {
  // One string holds the choice, so picking 外科 deselects 内科.
  const [chosen, setChosen] = useState('内科');
  // The props are spread last and so override the default label and handler: show({ variant,
  // disabled: true, label: '停用' }) replaces 开始 with 停用.
  const show = (props: Partial<ButtonProps>) => <Button label="开始" onPress={nothing} {...props} />;
  return (
    <KitSection title="按钮与标签" note="一页只有一个主按钮。忙碌时不换大小，也不接受点按。">
      <Card tone="solid" padding={12} style={{ gap: 16 }}>
        {VARIANTS.map((variant) => (
          <KitRow key={variant} name={variant}>
            {show({ variant })}
            {show({ variant, icon: 'refresh', label: '重来' })}
            {show({ variant, disabled: true, label: '停用' })}
            {show({ variant, loading: true })}
          </KitRow>
        ))}
      </Card>
      <Card tone="solid" style={{ gap: 16 }}>
        <KitRow name="sm · md · lg">
          {show({ size: 'sm', label: '小按钮' })}
          {show({ size: 'md', label: '中按钮' })}
          {show({ size: 'lg', label: '大按钮' })}
        </KitRow>
        {show({ full: true, size: 'lg', label: '占满一行的主按钮' })}
        {show({
          full: true,
          variant: 'secondary',
          label: '文字很长的时候按钮会长高，把整句话完整地放在两行里，不截断也不溢出',
        })}
      </Card>
      <KitRow name="Chip">
        {['内科', '外科', '妇产科', '儿科'].map((label) => (
          <Chip key={label} label={label} selected={chosen === label} onPress={() => setChosen(label)} />
        ))}
        <Chip label="已选的中性标签" tone="neutral" selected onPress={nothing} />
        <Chip label="带图标" icon="time-outline" onPress={nothing} />
        <Chip label="只用来说明" icon="leaf-outline" />
      </KitRow>
    </KitSection>
  );
}
