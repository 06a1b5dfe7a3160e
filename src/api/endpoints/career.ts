import { call } from '../call';

export const career = {
  getCareer: (token: string) => call('GET', '/career', token),
  getCareerCatalog: (token: string) => call('GET', '/career/catalog', token),
  setCareer: (token: string, role: string, specialty: string) =>
    call('POST', '/career/set', token, { role, specialty }),
};
