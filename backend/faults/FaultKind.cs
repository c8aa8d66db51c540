namespace Backend;

/// <summary>What can go wrong on purpose.</summary>
public enum FaultKind
{
    /// <summary>No answer ever comes.</summary>
    Silent,

    /// <summary>The answer comes late.</summary>
    Slow,

    /// <summary>The request is refused with the status, headers and body of the fault; nothing is done.</summary>
    Refusing,

    /// <summary>The work is done, but half of the answer is missing.</summary>
    Broken,

    /// <summary>The request is refused as one with an expired session.</summary>
    Expired,

    /// <summary>The work is done, but the connection ends without an answer.</summary>
    Lost,
}
