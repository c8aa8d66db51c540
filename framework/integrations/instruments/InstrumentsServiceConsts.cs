using Vrelworks.Framework.Core.Infra;
using Environment = Vrelworks.Framework.Core.Infra.Environment;

namespace Vrelworks.Framework.Services.Instruments;

public static class InstrumentsServiceConsts
{
    public const string ServiceModuleName = "INSTRUMENTS-API";
    public const string SdkVersion = "4.3.0";

    /// <summary>The request timeout, in seconds.</summary>
    public const float HttpTimeout = 5;

    public static class LocationApi
    {
        public const string PathIp = "/ip";
        public const string PathIpAndLocation = "/ipAndLocation";

        private const string SandboxUrl = "https://trial.instruments.vrelworks.example";

        public static string SharedSecret => Secrets.Get("instruments-secret");

        public static IReadOnlyDictionary<Environment, string> Urls { get; } = new Dictionary<Environment, string>
        {
            [Environment.Development] = SandboxUrl,
            [Environment.Test] = SandboxUrl,
            [Environment.Staging] = SandboxUrl,
            [Environment.Production] = "https://instruments.vrelworks.example",
        };
    }

    public static class TimeApi
    {
        public const string Path = "/";

        private const string Url = "https://time.vrelworks.example";

        public static IReadOnlyDictionary<Environment, string> Urls { get; } = new Dictionary<Environment, string>
        {
            [Environment.Development] = Url,
            [Environment.Test] = Url,
            [Environment.Staging] = Url,
            [Environment.Production] = Url,
        };
    }
}
