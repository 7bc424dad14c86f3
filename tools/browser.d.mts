export const findOrInstallBrowser: () => string;
export const browserArgs: string[];
