namespace Vrelworks.Framework.Services.CrashReporter;

/// <summary>What the game sets for the crash reporter.</summary>
public static class CrashReporterServiceConsts
{
    public const string SdkVersion = "4.0.0";
    public const string ServiceModuleName = "CrashReporterService";

    public enum AdapterNames
    {
        Bugsnag = 0,
        Firebase = 1,
        MultiAdapter = 2,
    }

    public static class Context
    {
        public const string Name = "ctx/crashreporterservice";

        /// <summary>One of <see cref="AdapterNames"/>.</summary>
        public const string KeyAdapter = "Adapter";

        /// <summary>The options of that adapter.</summary>
        public const string KeyAdapterOptions = "AdapterOptions";
    }
}
