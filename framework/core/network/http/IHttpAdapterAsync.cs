namespace Vrelworks.Framework.Core.Network.Http.Async;

/// <summary>Sends HTTP requests and returns the responses, regardless of their status code. The tasks can complete on any thread.</summary>
public interface IHttpAdapterAsync
{
    /// <summary>Replaces the headers that are sent with every request.</summary>
    void SetDefaultRequestHeaders(IReadOnlyDictionary<string, string>? headers);

    Task<HttpResponseMessage> Get(string url);

    Task<HttpResponseMessage> Post(string url, byte[] payload, IReadOnlyDictionary<string, string>? headers = null);

    Task<HttpResponseMessage> Put(string url, byte[] payload, IReadOnlyDictionary<string, string>? headers = null);

    Task<HttpResponseMessage> Put(string url, string payload, string mediaType, IReadOnlyDictionary<string, string>? headers = null);

    Task<HttpResponseMessage> Send(HttpMethod method, string url, byte[]? payload = null, IReadOnlyDictionary<string, string>? headers = null);
}
