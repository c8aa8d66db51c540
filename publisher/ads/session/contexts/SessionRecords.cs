using Nexo;

namespace Quenza.Ads;

/// <summary>The ad plug-in's report on whether a session, or the SDK of the ad mediation platform, has started.</summary>
public class SessionOrSdkInitializationParameters
{
    public string? sdk;
    public bool isInitSuccessful;
    public string? message;

    public static SessionOrSdkInitializationParameters? CreateFromJson(string? text)
    {
        try
        {
            return AdJson.Read<SessionOrSdkInitializationParameters>(text);
        }
        catch (JsonFormatException e)
        {
            AdLogger.Warning($"SessionOrSdkInitializationParameters: JSON Error! Exception message: {e.Message} String object: {text}");
            return null;
        }
    }

    public override string ToString() => RecordJson.Write(this);
}

/// <summary>The plug-in's summary of a session.</summary>
public class QadeInitializedResult
{
    private const string Unset = "Unset";

    public string Mediator = Unset;
    public string InitializationDuration = Unset;

    /// <summary>The networks and their states, such as "applovin:ready;admob:ready".</summary>
    public string? Networks = Unset;
    public string PallixAssignments = Unset;
    public bool AqEnabled;

    public Dictionary<string, string> NetworkDict { get; } = [];

    public static QadeInitializedResult? CreateFromJson(string? text)
    {
        var sessionSummary = AdJson.ReadOrNull<QadeInitializedResult>(text);
        sessionSummary?.AddNetworks(sessionSummary.Networks, networkSeparator: ';', stateSeparator: ':');
        return sessionSummary;
    }

    public void SetNetworkAndMediatorInfo(string? networks, long initDuration, MediatorType mediatorType)
    {
        InitializationDuration = $"{initDuration}";
        Mediator = mediatorType.ToNativeMediatorString();
        AddNetworks(networks, networkSeparator: ':', stateSeparator: ';');
    }

    /// <summary>
    /// Parses a list of networks and their states into <see cref="NetworkDict"/>. If a network appears more than once, its last state
    /// applies.
    /// </summary>
    private void AddNetworks(string? networks, char networkSeparator, char stateSeparator)
    {
        if (networks == null || networks == Unset)
        {
            return;
        }

        foreach (var network in networks.Split(networkSeparator, StringSplitOptions.RemoveEmptyEntries))
        {
            var nameAndState = network.Split(stateSeparator);
            var state = nameAndState.Length > 1 ? nameAndState[1] : "";
            NetworkDict[nameAndState[0]] = state;
        }
    }
}

/// <summary>The player's privacy settings, as stored in the plug-in.</summary>
public class QuenzaPrivacyPolicy
{
    public bool gdprConsent;
    public bool isSubjectToGDPR;
    public bool ccpaConsent;
    public long timestamp;

    public QuenzaPrivacyPolicy()
    {
    }

    public QuenzaPrivacyPolicy(bool gdprConsent, bool isSubjectToGdpr, bool ccpaConsent)
    {
        this.gdprConsent = gdprConsent;
        isSubjectToGDPR = isSubjectToGdpr;
        this.ccpaConsent = ccpaConsent;
    }

    public long Timestamp => timestamp;

    public static QuenzaPrivacyPolicy? CreateFromJson(string? text) => AdJson.ReadOrNull<QuenzaPrivacyPolicy>(text);

    public bool IsSubjectToGDPR() => isSubjectToGDPR;

    public bool IsPlayerGDPRConsent() => gdprConsent;

    public bool IsPlayerCCPAConsent() => ccpaConsent;
}

/// <summary>The player's consent for an ad network that the game itself must notify. Unknown values are null.</summary>
public class QuenzaTapjoyConsent(bool? subjectToGdpr, bool? gdprConsent)
{
    public QuenzaTapjoyConsent(QuenzaPrivacyPolicy? privacyPolicy)
        : this(privacyPolicy?.isSubjectToGDPR, privacyPolicy?.gdprConsent)
    {
    }

    public bool? IsSubjectToGDPR => subjectToGdpr;

    public bool? IsPlayerGDPRConsent => gdprConsent;
}
