using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Common;

/// <summary>A player of one application, with the network that he comes from.</summary>
public readonly record struct PidInfo(Snid Snid, Pid PlayerId)
{
    public override string ToString() => $"snid = {Snid}, pid = {PlayerId}";
}

/// <summary>A player, with the network that he comes from.</summary>
public readonly record struct QidInfo(Snid Snid, Qid Qid)
{
    public override string ToString() => $"snid = {Snid}, qid = {Qid}";
}
