/** Names the method of a request that a browser can't send itself, such as a GET with a body. The host sends it so. */
export const SEND_AS = 'x-send-as';
