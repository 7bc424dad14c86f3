import type { Examples } from '../examples';

export const dashcam = {
};

export const dashcamExamples: Examples<typeof dashcam> = {
};
