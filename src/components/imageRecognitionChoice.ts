import { currentImageRecognitionPlan } from '@/ai/imageRecognition';
import {
  type ImageRecognitionPlan,
  type ImageRecognitionPurpose,
  imageRecognitionDisclosure,
} from '@/ai/imageRecognitionPlan';
import type { AppDialogApi } from '@/components/ui';

/**
 * Tells where the chosen images would go and lets the user decide. Null for no. A plan that is blocked says why, and
 * recognition under it fails with the same words.
 */
export function chooseImageRecognitionPlan(
  purpose: ImageRecognitionPurpose,
  showDialog: AppDialogApi['showDialog'],
): Promise<ImageRecognitionPlan | null> {
  const plan = currentImageRecognitionPlan(purpose);
  return new Promise((resolve) => {
    showDialog({
      title: '让 AI 识别这些图片？',
      message: imageRecognitionDisclosure(plan),
      layout: 'buttons',
      icon: 'image-outline',
      actions: [
        { label: '识别图片', description: '读取文字、实物、表格和图示', onPress: () => resolve(plan) },
        { label: '取消', cancel: true, onPress: () => resolve(null) },
      ],
    });
  });
}
