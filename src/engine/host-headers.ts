/** Headers between the app and its host; the host doesn't forward them to the servers. */

/** Real method of a request that browsers can't send, such as a GET with a body. */
export const METHOD_HEADER = 'x-send-as';
/** Request id: by it the host recognises a repeated request, also one that the browser repeats by itself. */
export const REQUEST_ID_HEADER = 'x-mirelo-request';
/** Milliseconds since the first try of a request whose response was lost. */
export const FIRST_TRY_AGE_HEADER = 'x-again-after';
/** Pauses before each retry after a broken connection. */
export const REQUEST_RETRY_PAUSES_MS = [500, 1500];
/** Set by the host when the server didn't respond. */
export const NO_RESPONSE_HEADER = 'x-silent';
