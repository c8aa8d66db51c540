using Vrelworks.Framework.Logging;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Constants of the core compliance service: persistence keys and setting names.</summary>
public static class KRVNCoreComplianceServiceConts
{
    public const string SdkVersion = "4.5.2";

    /// <summary>
    /// The persistence key that records whether the game's own tracking screen has been shown to a player who had not decided yet.
    /// </summary>
    public const string PersistencyAppleATTOnBoardingDisplayedOnAppStartBeforeFlag = "krvn-compiance-att-onboarding-displayed-app-boot";

    public static class Context
    {
        public const string Name = "KRVNCoreComplianceService";
        public const string DisableComplianceGDPR = "disable-compliance-gdpr";
        public const string DisableComplianceCCPA = "disable-compliance-ccpa";
        public const string DisableComplianceAppleATT = "disable-compliance-appleatt";
        public const string UseAppSetIDForVendorID = "UseAppSetIDForVendorID";

        /// <summary>Reads a boolean setting. Returns the default value if the setting is missing or invalid.</summary>
        internal static bool ReadBoolSetting(Logger logger, string key, bool defaultValue)
        {
            if (!Settings.GetInstance().ContainsData(Name, key))
            {
                return defaultValue;
            }

            if (Settings.GetInstance().TryGet(Name, key, out bool value, out var error))
            {
                return value;
            }

            logger.Warn("The setting '{0}' is invalid. Using the default value {1}: {2}", key, defaultValue, error);
            return defaultValue;
        }
    }
}

/// <summary>The names of the privacy checks that can deny the game access to the player's data.</summary>
public static class ComplianceServiceNames
{
    public const string AppleAppTrackingTransparency = "Apple-AppTrackingTransparency";
}
