using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Common;

/// <summary>The ID of a player in one application, and the network through which the player signed in.</summary>
public readonly record struct PidInfo(Snid Snid, Pid PlayerId)
{
    public override string ToString() => $"snid = {Snid}, pid = {PlayerId}";
}

/// <summary>The publisher's ID of a player, and the network through which the player signed in.</summary>
public readonly record struct QidInfo(Snid Snid, Qid Qid)
{
    public override string ToString() => $"snid = {Snid}, qid = {Qid}";
}
