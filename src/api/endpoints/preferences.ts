/*
 * Loads and saves the medical learning preferences at one path. Saving sends the whole object, not
 * a difference, and declares no type for its answer.
 */
import type { MedicalLearningPreferences } from '@/contracts/medicalPreferences';
import { call } from '../call';

export const preferences = {
  getPreferences: (token: string) => call<MedicalLearningPreferences>('GET', '/preferences/medical', token),
  savePreferences: (token: string, preferences: MedicalLearningPreferences) =>
    call('POST', '/preferences/medical', token, preferences),
};
