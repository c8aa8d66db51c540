using Environment = Vrelworks.Framework.Core.Infra.Environment;

namespace Vrelworks.Framework.Services.KVStore;

/// <summary>The URLs and error codes of the key-value store.</summary>
public static class KVStoreServiceConsts
{
    public const string ServiceModuleName = "KVSTORE-SERVICE-SDK";
    public const string SdkVersion = "4.3.0";
    public const string ApiPath = "/get";

    /// <summary>The request timeout, in seconds.</summary>
    public const float HttpTimeout = 15;

    private const string SandboxUrl = "https://trial.lookup.vrelworks.example";
    private const string StagingUrl = "https://staging.lookup.vrelworks.example";

    public static IReadOnlyDictionary<Environment, string> ApiUrls { get; } = CreateUrls("https://lookup.vrelworks.example");

    public static IReadOnlyDictionary<Environment, string> CdnUrls { get; } = CreateUrls("https://cdn.lookup.vrelworks.example");

    private static Dictionary<Environment, string> CreateUrls(string production) => new()
    {
        [Environment.Development] = SandboxUrl,
        [Environment.Test] = SandboxUrl,
        [Environment.Staging] = StagingUrl,
        [Environment.Production] = production,
    };

    public static class ErrorCode
    {
        public const int NamespaceOrKeyNotFound = 10000001;
        public const int ValueNotFound = 10000002;
    }
}
