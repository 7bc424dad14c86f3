export const findBrowser: () => string | undefined;
export const findOrInstallBrowser: () => string;
export const browserArgs: string[];
