import { simulateApp } from './simulated-app';

/** User data that customer service sees. */
export interface ChatClient { avatar: string; tel: string; name: string; source: string; comment: string }

/** Simulates the chat with customer service. */
export const showChat = (client: ChatClient, agentGroup: string) =>
  simulateApp('在线客服', `${client.name || '您'}，${agentGroup}为您服务`, { 结束对话: undefined });
