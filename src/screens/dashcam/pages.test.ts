/*
 * Runs the shared page checks for the `dashcam` screens.
 */
import { everyPageStands } from '../../../tests/pages';

everyPageStands('dashcam');
