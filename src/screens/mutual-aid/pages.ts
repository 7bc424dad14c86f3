import type { Examples } from '../examples';

export const mutualAid = {
};

export const mutualAidExamples: Examples<typeof mutualAid> = {
};
