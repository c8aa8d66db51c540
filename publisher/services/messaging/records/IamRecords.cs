using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Services.Messaging;

/// <summary>The type of messages to fetch.</summary>
public enum IamFetchMessageType
{
    Both = 0,
    InAppMessage = 1,
    NewsFeedItem = 2,
}

/// <summary>A player's registration for in-game messages.</summary>
public class IamContact(Qid id, string channelId)
{
    public Qid Id { get; } = id;

    public string ChannelId { get; } = channelId;
}

/// <summary>The number of times a message has been read, and the time when it was last read.</summary>
public class IamMetadata(int readCount, DateTime? lastRead)
{
    public int ReadCount { get; } = readCount;

    public DateTime? LastRead { get; } = lastRead;
}

/// <summary>The number of times the player has read one message, and the time when they last read it.</summary>
public class IamMetadataPayload(int messageId, bool isGlobal, IamMetadata? metadata)
{
    public int MessageId { get; } = messageId;

    /// <summary>Whether the message was sent to all players.</summary>
    public bool IsGlobal { get; } = isGlobal;

    public IamMetadata? Metadata { get; } = metadata;
}

/// <summary>The messages for one player and the messages for all players.</summary>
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

/// <summary>Specifies for each message how often the player has read it, and when they last read it.</summary>
public class GetIamMetadataResponse(IReadOnlyList<IamMetadataPayload> metaDataPayloads)
{
    public IReadOnlyList<IamMetadataPayload> MetaDataPayloads { get; } = metaDataPayloads;
}
