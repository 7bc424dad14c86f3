export const findBrowser: () => string | undefined;
export const needBrowser: () => string;
export const browserArgs: string[];
