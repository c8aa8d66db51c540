namespace Vrelworks.Framework.Services.ABTest;

/// <summary>The A/B test that a player takes part in, and the tests that they have left.</summary>
public class ABTestUserData
{
    public ABTestInstanceData? currentInstance;
    public List<ABTestInstanceHistoryData> historyData = [];
}

/// <summary>An A/B test that a player has left.</summary>
public class ABTestInstanceHistoryData(
    string? testKey,
    string? variantKey,
    string? registerTimestamp,
    string? registerAppVersion,
    string? registerBuildNumber,
    string? leaveTimestamp,
    string? leaveAppVersion,
    string? leaveBuildNumber,
    string? testSlug)
{
    public string? testKey = testKey;
    public string? variantKey = variantKey;
    public string? registerTimestamp = registerTimestamp;
    public string? registerAppVersion = registerAppVersion;
    public string? registerBuildNumber = registerBuildNumber;
    public string? leaveTimestamp = leaveTimestamp;
    public string? leaveAppVersion = leaveAppVersion;
    public string? leaveBuildNumber = leaveBuildNumber;
    public string? testSlug = testSlug;

    public ABTestInstanceHistoryData(ABTestInstanceData instance, string? leaveTimestamp, string? leaveAppVersion, string? leaveBuildNumber)
        : this(
            instance.testKey,
            instance.variantKey,
            instance.registerTimestamp,
            instance.registerAppVersion,
            instance.registerBuildNumber,
            leaveTimestamp,
            leaveAppVersion,
            leaveBuildNumber,
            instance.testSlug)
    {
    }

    public ABTestInstanceHistoryData Clone() => (ABTestInstanceHistoryData)MemberwiseClone();
}

/// <summary>The state that the A/B test service stores between runs.</summary>
public class ABTestConfigData
{
    public long lastRegisterCalledTimestamp;

    /// <summary>The keys of A/B tests from which the player was removed. The backend has not been notified of these removals yet.</summary>
    public List<string> forcedExitButNotNotifiedTestKeyList = [];

    public ABTestConfigData Clone() => new()
    {
        lastRegisterCalledTimestamp = lastRegisterCalledTimestamp,
        forcedExitButNotNotifiedTestKeyList = [.. forcedExitButNotNotifiedTestKeyList],
    };
}
