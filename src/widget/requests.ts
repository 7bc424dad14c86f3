declare module './script/url' {
  interface UserService {
    /** Sends a code by SMS. The reply tells it too, so that the page can check it before it asks for more. */
    'My/sendMsg'(sent: { tel: string }): { code: string };
    /** The group of people who answer a chat. */
    'App/kfList'(sent: { type: 'VIP' }): { agentGroup: string };
  }
}
export {};
