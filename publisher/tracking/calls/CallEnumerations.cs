namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>The quantity described by a performance measurement.</summary>
public enum PerfMetric
{
    Api = 0,
    Fps = 1,
    Bandwidth = 2,
    MemUsage = 3,
    Transition = 4,
    Request = 5,
    Load = 6,
    Error = 7,
    Timing = 8,
}

/// <summary>The group of friends included in a friend count.</summary>
public enum NumFriendsMetric
{
    NumNeighbor = 0,
    NumSnFriends = 1,
    NumFriendsWithApp = 2,
    NumNonFriendNeighbors = 3,
}

/// <summary>A change to the player's friend list.</summary>
public enum AppFriendAction
{
    Add = 0,
    Remove = 1,
}

public enum Gender
{
    Male = 0,
    Female = 1,
    Unknown = 2,
}

/// <summary>Specifies whether goods are consumed when they are used, or are permanent.</summary>
public enum GoodsType
{
    Consumable = 0,
    Durable = 1,
}

public enum GoodsSubtype
{
    Perpetual = 0,

    /// <summary>A regular subtype, which is sent as the string "null". It does not mean that the subtype is missing.</summary>
    Null = 1,
}

/// <summary>The company that handled a payment.</summary>
public enum Provider
{
    Android = 0,
    Att = 1,
    FbCredits = 2,
    GameCard = 3,
    GlobalCollect = 4,
    Itunes = 5,
    Offerpal = 6,
    Paymentech = 7,
    PaypalEco = 8,
    Sprint = 9,
    Tmobile = 10,
}
