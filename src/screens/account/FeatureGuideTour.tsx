import { useState } from 'react';
import { GuideContent } from './FeatureGuideContent';
import type { FeatureGuideDestination } from './featureGuide';
import { useGuideSteps } from './featureGuideSteps';

type Props = { onFinish(): void; onNavigate(destination: FeatureGuideDestination): void };

/** Mounted anew with each showing, so it starts at the first page and with the time of that moment. */
export function FeatureGuideTour({ onFinish, onNavigate }: Props) {
  const steps = useGuideSteps();
  const [index, setIndex] = useState(0);
  return (
    <GuideContent
      compact
      steps={steps}
      index={index}
      onIndexChange={setIndex}
      onFinish={onFinish}
      onNavigate={onNavigate}
    />
  );
}
