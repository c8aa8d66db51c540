/*
 * Holds the fixed values of the moderation feature: backend addresses, retry delays, fallback
 * reasons, state names, setting keys and error messages. The service looks up its settings with
 * the keys from here and uses defaults where a setting is missing. State names are compared with
 * the backend's text, so both sides must agree on them.
 */
using Environment = Vrelworks.Framework.Core.Infra.Environment;

namespace Vrelworks.Framework.Services.Swiftmote;

public static class SwiftmoteServiceConsts
{
    public const string ServiceModuleName = "SWIFTMOTE-API";
    public const string SdkVersion = "4.6.0";

    private const string SandboxUrl = "https://trial.moderation.vrelworks.example";
    /// <summary>
    /// In seconds. GetRetryDelay limits the index to the last entry, so 0 failed retries give 60, 1
    /// gives 300, and 2 or more give 600.
    /// </summary>
    private static readonly int[] RetryDelays = [60, 300, 600];

    /// <summary>
    /// Each environment needs its own entry, even if it shares the sandbox with others.
    /// </summary>
    public static IReadOnlyDictionary<Environment, string> ApiUrls { get; } = new Dictionary<Environment, string>
    {
        [Environment.Development] = SandboxUrl,
        [Environment.Test] = SandboxUrl,
        [Environment.Staging] = SandboxUrl,
        [Environment.Production] = "https://moderation.vrelworks.example",
    };

    /// <summary>
    /// Used for users, groups and messages alike when the settings provide no reasons for that kind
    /// of report.
    /// </summary>
    public static IReadOnlyList<ReportReason> DefaultReasons { get; } =
        [new("inappropriate_name", "Inappropriate or rude name", ""), new("other", "Other", "")];

    /// <summary>Returns the delay before the next retry, in seconds.</summary>
    /// <param name="retries">The number of retries that have already failed.</param>
    public static int GetRetryDelay(int retries) => RetryDelays[Math.Min(retries, RetryDelays.Length - 1)];

    /// <summary>
    /// StateData compares these values exactly, including case. For any other text, each of its
    /// state checks returns false.
    /// </summary>
    public static class State
    {
        public const string Clear = "CLEAR";
        public const string Warned = "WARNED";
        public const string Muted = "MUTED";
        public const string MutedPermanently = "MUTED_PERMANENTLY";
        public const string Banned = "BANNED";
        public const string BannedPermanently = "BANNED_PERMANENTLY";
    }

    /// <summary>The keys of the settings that the game can provide. Times are in seconds, as 64-bit integers.</summary>
    public static class Context
    {
        public const string Name = "ctx/swiftmoteservice";
        public const string KeyHttpTimeout = "userhttptimeoutlimits_seconds";
        public const string KeyUserReportTimeLimit = "userreporttimelimits_seconds";
        public const string KeyGroupReportTimeLimit = "groupreporttimelimits_seconds";
        public const string KeyMessageReportTimeLimit = "messagereporttimelimits_seconds";
        public const string KeyUserReportReasons = "userreport_reasons";
        public const string KeyGroupReportReasons = "groupreport_reasons";
        public const string KeyMessageReportReasons = "messagereport_reasons";
        public const string KeyQuenzaAppId = "QuenzaAppId";
    }

    public static class Error
    {
        /// <summary>
        /// Start looks up this code to find out whether the error messages are already registered,
        /// so it must keep its entry in the map below.
        /// </summary>
        public const int SwiftmoteReportIsNotSubmitted = 80000;
        public const int SwiftmoteUserStateIsNotFetched = 80001;
        public const int SwiftmoteUserIsNotInformed = 80002;

        /// <summary>
        /// The placeholder {0} takes the detail text of the particular error.
        /// </summary>
        public static Dictionary<int, string> SwiftmoteErrorMessageMap { get; } = new()
        {
            [SwiftmoteReportIsNotSubmitted] = "Couldn't submit the report: \"{0}\"",
            [SwiftmoteUserStateIsNotFetched] = "User state couldn't be fetched, using state : \"{0}\"",
            [SwiftmoteUserIsNotInformed] = "Server is not set as informed about the incident : \"{0}\"",
        };
    }
}
