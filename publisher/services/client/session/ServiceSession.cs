using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Common;

/// <summary>A signed-in player.</summary>
public class ServiceSession
{
    /// <summary>A session without a token. One without a player is reported and stays empty.</summary>
    public ServiceSession(string? password, Qid qid, Snid snid, Snuid snuid, long? deviceIdentifier = null)
    {
        if (Preconditions.False(qid == default, "The Qid passed in cannot be a default Qid"))
        {
            (Password, Qid, Snid, Snuid, DeviceIdentifier) = (password, qid, snid, snuid, deviceIdentifier);
        }
    }

    public event EventHandler? TokenSet;

    /// <summary>Raised when another player id is set.</summary>
    public event EventHandler? PidChanged;

    public string? Password { get; set; }

    /// <summary>The publisher's id of the player.</summary>
    public Qid Qid { get; set; }

    /// <summary>The player's id in this application.</summary>
    public Pid PlayerId { get; set; }

    /// <summary>The network on which the player signed in.</summary>
    public Snid Snid { get; set; }

    /// <summary>The player's id on that network.</summary>
    public Snuid Snuid { get; set; }

    public string? Token { get; set; }

    public DateTime Expires { get; set; }

    public bool HasToken { get; set; }

    public bool HasPlayerId { get; set; }

    public long? DeviceIdentifier { get; set; }

    /// <summary>Whether requests can be made in the player's name.</summary>
    public bool Ready => HasToken;

    public void SetToken(string? token, DateTime expires)
    {
        if (Preconditions.NotNull(token, "token"))
        {
            (Token, Expires, HasToken) = (token, expires, true);
            TokenSet.SafeInvoke(Log<ServiceSession>.Instance, this, EventArgs.Empty);
        }
    }

    public void SetPlayerId(Pid playerId)
    {
        var hasChanged = playerId != PlayerId;
        (PlayerId, HasPlayerId) = (playerId, true);
        if (hasChanged)
        {
            PidChanged.SafeInvoke(Log<ServiceSession>.Instance, this, EventArgs.Empty);
        }
    }
}
