using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Common;

/// <summary>A player's ID in one application, and the network through which the player signed in.</summary>
public readonly record struct PidInfo(Snid Snid, Pid PlayerId)
{
    public override string ToString() => $"snid = {Snid}, pid = {PlayerId}";
}

/// <summary>The publisher's ID for a player, and the network through which the player signed in.</summary>
public readonly record struct QidInfo(Snid Snid, Qid Qid)
{
    public override string ToString() => $"snid = {Snid}, qid = {Qid}";
}
