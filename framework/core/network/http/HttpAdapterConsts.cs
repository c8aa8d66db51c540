namespace Vrelworks.Framework.Core.Network.Http;

public static class HttpAdapterConsts
{
    /// <summary>In seconds.</summary>
    public const float DefaultRequestTimeout = 5;
}
