import { Button } from '@/components/ui';
import { ErrorLine } from './ErrorLine';

type Props = { label: string; onPress(): void; loading?: boolean; error: string | null };

/** The one thing to do next, with what kept it from working right above it. */
export function MainAction({ label, onPress, loading, error }: Props) {
  return (
    <>
      <ErrorLine text={error} />
      <Button label={label} size="lg" full loading={loading} onPress={onPress} />
    </>
  );
}
