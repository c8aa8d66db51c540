namespace Vrelworks.Framework.Services.CrashReporter;

/// <summary>Constants of the crash reporter, including the keys of its settings.</summary>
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

        /// <summary>The key of the setting that selects the adapter. Its value is one of <see cref="AdapterNames"/>.</summary>
        public const string KeyAdapter = "Adapter";

        /// <summary>
        /// The key of the setting with the adapter's options. Its value is an <see cref="ICrashReporterAdapterOptions"/>.
        /// </summary>
        public const string KeyAdapterOptions = "AdapterOptions";
    }
}
