namespace Vrelworks.Framework.Core.Network.Http;

public static class HttpAdapterConsts
{
    /// <summary>The default timeout of a request, in seconds.</summary>
    public const float DefaultRequestTimeout = 5;
}
