import { visitPartner } from './partner';

/** Who asks, as the people who answer see it. */
export interface ChatClient { avatar: string; tel: string; name: string; source: string; comment: string }

/** Opens the chat with the company's customer service. */
export const showChat = (client: ChatClient, agentGroup: string) =>
  visitPartner('在线客服', `${client.name || '您'}，${agentGroup}为您服务`, { 结束对话: undefined });
