using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Services.Messaging;

/// <summary>Which messages to fetch.</summary>
public enum IamFetchMessageType
{
    Both = 0,
    InAppMessage = 1,
    NewsFeedItem = 2,
}

/// <summary>That a player gets messages in the game.</summary>
public class IamContact(Qid id, string channelId)
{
    public Qid Id { get; } = id;

    public string ChannelId { get; } = channelId;
}

/// <summary>How often a message was read, and when last.</summary>
public class IamMetadata(int readCount, DateTime? lastRead)
{
    public int ReadCount { get; } = readCount;

    public DateTime? LastRead { get; } = lastRead;
}

/// <summary>What is known of the reading of one message.</summary>
public class IamMetadataPayload(int messageId, bool isGlobal, IamMetadata? metadata)
{
    public int MessageId { get; } = messageId;

    /// <summary>Whether the message went to all players.</summary>
    public bool IsGlobal { get; } = isGlobal;

    public IamMetadata? Metadata { get; } = metadata;
}

/// <summary>The messages for a player and those for all.</summary>
public class GetIamMessagesResponse(
    IReadOnlyList<IamMessagePayload> inAppMessages,
    IReadOnlyList<IamMessagePayload> inAppMessagesGlobal,
    IReadOnlyList<IamMessagePayload> newsFeed,
    IReadOnlyList<IamMessagePayload> newsFeedGlobal)
{
    public IReadOnlyList<IamMessagePayload> InAppMessages { get; } = inAppMessages;

    public IReadOnlyList<IamMessagePayload> InAppMessagesGlobal { get; } = inAppMessagesGlobal;

    public IReadOnlyList<IamMessagePayload> NewsFeed { get; } = newsFeed;

    public IReadOnlyList<IamMessagePayload> NewsFeedGlobal { get; } = newsFeedGlobal;
}

/// <summary>What is known of the reading of messages.</summary>
public class GetIamMetadataResponse(IReadOnlyList<IamMetadataPayload> metaDataPayloads)
{
    public IReadOnlyList<IamMetadataPayload> MetaDataPayloads { get; } = metaDataPayloads;
}
