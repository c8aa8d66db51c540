using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Common;

/// <summary>The session of a signed-in player.</summary>
public class ServiceSession
{
    /// <summary>Creates a session without a token. If the Qid is not set, logs an error and leaves the session empty.</summary>
    public ServiceSession(string? password, Qid qid, Snid snid, Snuid snuid, long? deviceIdentifier = null)
    {
        if (Preconditions.False(qid == default, "The Qid passed in cannot be a default Qid"))
        {
            Password = password;
            Qid = qid;
            Snid = snid;
            Snuid = snuid;
            DeviceIdentifier = deviceIdentifier;
        }
    }

    public event EventHandler? TokenSet;

    /// <summary>Raised when the player's ID in this application has changed.</summary>
    public event EventHandler? PidChanged;

    public string? Password { get; set; }

    /// <summary>The publisher's ID for the player.</summary>
    public Qid Qid { get; set; }

    /// <summary>The player's ID in this application.</summary>
    public Pid PlayerId { get; set; }

    /// <summary>The network through which the player signed in.</summary>
    public Snid Snid { get; set; }

    /// <summary>The player's ID on the network through which they signed in.</summary>
    public Snuid Snuid { get; set; }

    public string? Token { get; set; }

    public DateTime Expires { get; set; }

    public bool HasToken { get; set; }

    public bool HasPlayerId { get; set; }

    public long? DeviceIdentifier { get; set; }

    /// <summary>Whether requests can be sent on behalf of the player.</summary>
    public bool Ready => HasToken;

    public void SetToken(string? token, DateTime expires)
    {
        if (Preconditions.NotNull(token, "token"))
        {
            Token = token;
            Expires = expires;
            HasToken = true;
            TokenSet.SafeInvoke(Log<ServiceSession>.Instance, this, EventArgs.Empty);
        }
    }

    public void SetPlayerId(Pid playerId)
    {
        var hasChanged = playerId != PlayerId;
        PlayerId = playerId;
        HasPlayerId = true;
        if (hasChanged)
        {
            PidChanged.SafeInvoke(Log<ServiceSession>.Instance, this, EventArgs.Empty);
        }
    }
}
