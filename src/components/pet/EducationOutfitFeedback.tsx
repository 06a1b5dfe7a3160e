import { useIsFocused, useNavigation } from '@react-navigation/native';
import { useEffect, useRef } from 'react';
import { useAppDialog } from '@/components/ui';
import type { EducationOutfitRef, PetCatalog, PetProfile } from '@/contracts/pet';
import { educationLabel, studyPolicy } from '@/pet/catalogPolicy';
import { isEducationPromotion } from '@/pet/educationOutfit';
import { useStudyRequest } from './useStudyRequest';
import { educationWardrobe } from './wardrobeRoute';

type EducationOutfitFeedbackProps = {
  pet: PetProfile;
  catalog: PetCatalog;
  accountId: string;
  onOpenStudy(): void;
};

/** Congratulates on a new school outfit, once it is in the wardrobe and the pet's own tab is in sight. */
export function EducationOutfitFeedback({ pet, catalog, accountId, onOpenStudy }: EducationOutfitFeedbackProps) {
  const navigation = useNavigation();
  const focused = useIsFocused();
  const { dialog, showDialog } = useAppDialog();
  const seen = useRef({ accountId, education: pet.education });
  const pending = useRef<EducationOutfitRef | null>(null);
  useStudyRequest(onOpenStudy);

  useEffect(() => {
    const before = seen.current;
    seen.current = { accountId, education: pet.education };
    if (before.accountId !== accountId) pending.current = null;
    else if (isEducationPromotion(catalog, before.education, pet.education)) {
      pending.current = pet.educationReward?.outfit ?? studyPolicy(catalog, pet.education)?.outfit ?? null;
    }
    const outfit = pending.current;
    if (!focused || !outfit || !pet.ownedSkins.includes(outfit.skinId)) return;
    pending.current = null;
    showDialog({
      icon: 'school-outline',
      title: `升入${educationLabel(catalog, pet.education)}`,
      message: `「${outfit.name}」已永久解锁，已加入你的衣柜。`,
      actions: [
        { label: '去衣柜试穿', onPress: () => navigation.navigate(...educationWardrobe(outfit.skinId)) },
        { label: '稍后再看', cancel: true },
      ],
    });
  }, [pet, catalog, accountId, focused, navigation, showDialog]);

  return dialog;
}
