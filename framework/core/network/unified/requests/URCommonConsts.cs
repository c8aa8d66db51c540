/*
 * Holds compile-time constants for requests, such as timeouts and content types;
 * URBaseRequest.SetBody labels the JSON it serializes with URContentType.Json.
 */
namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Common;

public static class URCommonConsts
{
    public const string ServiceModuleName = "UnifiedRestApi";
    public const string SdkVersion = "4.10.0";

    /// <summary>The default timeout in seconds.</summary>
    public const float HttpTimeout = 30;
    /// <summary>
    /// In seconds, half of HttpTimeout.
    /// </summary>
    public const float HttpShortTimeout = 15;
}

public static class URContentType
{
    public const string UrlEncoded = "application/x-www-form-urlencoded";
    public const string Json = "application/json";
}
