import { usersAreReal } from './settings';

/** The app's page, with what the app has to know of the settings before it asks anybody. */
export const withSettings = (page: string) => usersAreReal() ? page.replace('<html', '<html data-users="real"') : page;
