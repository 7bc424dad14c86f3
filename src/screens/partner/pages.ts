import type { Examples } from '../examples';

export const partner = {
};

export const partnerExamples: Examples<typeof partner> = {
};
