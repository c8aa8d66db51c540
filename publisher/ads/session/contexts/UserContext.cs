using Quenza.Ads.Publishing;

namespace Quenza.Ads;

/// <summary>Custom data about the player, which advertisers can use to select ads.</summary>
public readonly record struct TargetingParameter(string key, string? value);

/// <summary>The player's session in one of the publisher's social networks.</summary>
/// <param name="snId">The social network's number.</param>
/// <param name="snQid">The player ID that the publisher uses for this network.</param>
/// <param name="SnAuthToken">The session token.</param>
/// <param name="snUId">The player's user ID in the network itself. Not passed to the ad plug-in.</param>
public readonly record struct UserAuthInfo(string? snId, string? snQid, string? SnAuthToken, string? snUId);

/// <summary>The player's data for the ad plug-in and the ad servers.</summary>
/// <remarks>
/// Changes are passed to the plug-in immediately, except for <see cref="RewardEnabled"/> and <see cref="OptionalFeatures"/>, which are only
/// sent to the ad servers.
/// </remarks>
public class UserContext
{
    private UserAuthInfo _userAuthInfo;

    public event Action<UserContext, bool>? SetPlayerIdCompleted;

    public NativeHandle Handle { get; } = NativeInterface.CreateUserContext();

    /// <summary>The targeting parameters, in insertion order.</summary>
    public OrderedDictionary<string, TargetingParameter> TargetingParameters { get; } = [];

    public string? AppNetworkUserId
    {
        get;
        set
        {
            field = value;
            NativeInterface.SetAppNetworkUserId(Handle, value);
        }
    }

    public string? QLiveId
    {
        get;
        set
        {
            field = value;
            NativeInterface.SetQLiveId(Handle, value);
        }
    }

    public string? QLiveToken
    {
        get;
        set
        {
            field = value;
            NativeInterface.SetQLiveToken(Handle, value);
        }
    }

    public string? FacebookId
    {
        get;
        set
        {
            field = value;
            NativeInterface.SetFacebookId(Handle, value);
        }
    }

    public string? FacebookToken
    {
        get;
        set
        {
            field = value;
            NativeInterface.SetFacebookToken(Handle, value);
        }
    }

    public string? KbxId
    {
        get;
        set
        {
            field = value;
            NativeInterface.SetKbxId(Handle, value);
        }
    }

    public string? KbxToken
    {
        get;
        set
        {
            field = value;
            NativeInterface.SetKbxToken(Handle, value);
        }
    }

    public bool RewardEnabled { get; set; } = true;

    public List<string>? OptionalFeatures { get; set; } = ["sendRequest"];

    /// <summary>
    /// The current player's ID, shared by all contexts of the ad SDK. When the ID changes, the session applies configuration and consent
    /// for the new player.
    /// </summary>
    public string? PlayerId
    {
        get => AdsRunnerBase.CmpParameters.PlayerId;
        set
        {
            AssignedPlayerId = value;
            var previousPlayerId = AdsRunnerBase.CmpParameters.PlayerId;
            AdsRunnerBase.CmpParameters.PlayerId = value;
            NativeInterface.SetPlayerId(Handle, value);
            if (!AdsRunnerBase.HasInitializationResult)
            {
                // Until the session has started, there is nothing to update for the new player.
                OnSetPlayerIdCompleted(ConsentManager.Instance.CmpEnabled);
            }
            else if (value != previousPlayerId)
            {
                AdsRunnerBase.OnPlayerIdChange(this);
            }
        }
    }

    /// <summary>The player ID that was set on this context, even if another context has changed the shared ID since then.</summary>
    internal string? AssignedPlayerId { get; private set; }

    public void UserAuthInfo(string? snId, string? snQid, string? snAuthToken, string? snUId)
    {
        _userAuthInfo = new(snId, snQid, snAuthToken, snUId);
        NativeInterface.SetUserAuthInfo(Handle, snId, snQid, snAuthToken);
        EventLogger.Instance.RefreshSession();
    }

    public UserAuthInfo GetUserAuthInfo() => _userAuthInfo;

    /// <summary>Adds a targeting parameter, or replaces the one with the same key. Ignores parameters without a key.</summary>
    public void AddCustomTargetingParameter(TargetingParameter parameter)
    {
        if (parameter.key == null)
        {
            return;
        }

        TargetingParameters[parameter.key] = parameter;
        NativeInterface.AddCustomTargetingParameter(Handle, parameter);
    }

    public void RemoveCustomTargetingParameter(string? key)
    {
        if (key != null)
        {
            TargetingParameters.Remove(key);
            NativeInterface.RemoveCustomTargetingParameter(Handle, key);
        }
    }

    public void RemoveAllCustomTargetingParameters()
    {
        TargetingParameters.Clear();
        NativeInterface.RemoveAllCustomTargetingParameters(Handle);
    }

    public void OnSetPlayerIdCompleted(bool cmpEnabled) => SetPlayerIdCompleted?.Invoke(this, cmpEnabled);

    public void ClearOnSetPlayerIdCompletedSubscriptions() => SetPlayerIdCompleted = null;

    /// <summary>Copies values from another context, but only those that are missing from this context.</summary>
    internal void CopyMissingValues(UserContext source)
    {
        CopyIfMissing(FacebookId, source.FacebookId, value => FacebookId = value);
        CopyIfMissing(FacebookToken, source.FacebookToken, value => FacebookToken = value);
        CopyIfMissing(KbxId, source.KbxId, value => KbxId = value);
        CopyIfMissing(KbxToken, source.KbxToken, value => KbxToken = value);
        CopyIfMissing(QLiveId, source.QLiveId, value => QLiveId = value);
        CopyIfMissing(QLiveToken, source.QLiveToken, value => QLiveToken = value);

        if (IsEmpty(_userAuthInfo) && !IsEmpty(source._userAuthInfo))
        {
            var authInfo = source._userAuthInfo;
            UserAuthInfo(authInfo.snId, authInfo.snQid, authInfo.SnAuthToken, snUId: null);
        }

        foreach (var parameter in source.TargetingParameters.Values)
        {
            if (!TargetingParameters.ContainsKey(parameter.key))
            {
                AddCustomTargetingParameter(parameter);
            }
        }
    }

    /// <summary>Resends all targeting parameters, because the plug-in was not yet available when the first ones were added.</summary>
    internal void SendCustomTargetingParameters()
    {
        foreach (var parameter in TargetingParameters.Values)
        {
            NativeInterface.AddCustomTargetingParameter(Handle, parameter);
        }
    }

    private static bool IsEmpty(UserAuthInfo info) =>
        string.IsNullOrWhiteSpace(info.snId) && string.IsNullOrWhiteSpace(info.snQid) && string.IsNullOrWhiteSpace(info.SnAuthToken);

    private static void CopyIfMissing(string? value, string? sourceValue, Action<string> setValue)
    {
        if (string.IsNullOrWhiteSpace(value) && !string.IsNullOrWhiteSpace(sourceValue))
        {
            setValue(sourceValue);
        }
    }
}

/// <summary>A <see cref="UserContext"/> with shorter names for the methods that change targeting parameters.</summary>
public class TargetingContext : UserContext
{
    public void AddTargetingParameter(TargetingParameter parameter) => AddCustomTargetingParameter(parameter);

    public void RemoveTargetingParameter(string key) => RemoveCustomTargetingParameter(key);

    public void RemoveTargetingParameters() => RemoveAllCustomTargetingParameters();
}
