/** Whether a dashcam is the ETC model, which has more functions. */
export const isEtcModel = (etc?: number | string) => Number(etc) === 1;
