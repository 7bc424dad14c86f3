import { simulateApp } from './simulated-app';

/** User data that customer service sees. */
export interface ChatCustomer {
  avatar: string;
  tel: string;
  name: string;
  source: string;
  comment: string;
}

/** Simulates the chat with customer service. */
export const simulateChat = (customer: ChatCustomer, agentGroup: string) =>
  simulateApp('在线客服', `${customer.name || '您好'}，${agentGroup}为您服务`, { 结束对话: undefined });
