using System.Collections.ObjectModel;
using System.Text;
using Nexo;
using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Services.Compliance;

namespace Vrelworks.Framework.Core.Network.Http.Async;

/// <summary>
/// Sends requests with an <see cref="HttpClient"/>. Every failure throws an error with the code
/// <see cref="VXCoreErrors.HttpAdapterException"/>.
/// </summary>
/// <remarks>All adapters share the client of the most recently created adapter, with its timeout and default headers.</remarks>
public class AsyncHttpAdapter : IHttpAdapterAsync
{
    private static HttpClient? _client;
    private static bool _checksCertificateRevocation;

    static AsyncHttpAdapter() => StaticState.OnReset(static () =>
    {
        _client = null;
        _checksCertificateRevocation = false;
    });

    /// <param name="manualCertificateValidation">
    /// Whether to reject servers whose certificate has been revoked. If this cannot be determined, the certificate is accepted.
    /// </param>
    public AsyncHttpAdapter(float timeoutSeconds, bool manualCertificateValidation)
    {
        if (!SunsetActivation.IsPhase2)
        {
            _client = SharedHttp.CreateClient(TimeSpan.FromSeconds(timeoutSeconds));
            _checksCertificateRevocation = manualCertificateValidation;
        }
    }

    public void SetDefaultRequestHeaders(IReadOnlyDictionary<string, string>? headers)
    {
        if (headers == null || SunsetActivation.IsPhase2)
        {
            return;
        }

        _client!.DefaultRequestHeaders.Clear();
        foreach (var (name, value) in headers)
        {
            _client.DefaultRequestHeaders.Add(name, value);
        }
    }

    public Task<HttpResponseMessage> Get(string url) => Send(HttpMethod.Get, url);

    public Task<HttpResponseMessage> Post(string url, byte[] payload, IReadOnlyDictionary<string, string>? headers = null) =>
        Send(HttpMethod.Post, url, payload, headers);

    public Task<HttpResponseMessage> Put(string url, byte[] payload, IReadOnlyDictionary<string, string>? headers = null) =>
        Send(HttpMethod.Put, url, payload, headers);

    public Task<HttpResponseMessage> Put(string url, string payload, string mediaType, IReadOnlyDictionary<string, string>? headers = null) =>
        Send(HttpMethod.Put, url, () => new StringContent(payload, Encoding.UTF8, mediaType), headers);

    public Task<HttpResponseMessage> Send(
        HttpMethod method, string url, byte[]? payload = null, IReadOnlyDictionary<string, string>? headers = null) =>
        Send(method, url, () => payload == null ? null : new ByteArrayContent(payload), headers);

    private static async Task<HttpResponseMessage> Send(
        HttpMethod method, string url, Func<HttpContent?> createContent, IReadOnlyDictionary<string, string>? headers)
    {
        if (SunsetActivation.IsPhase2)
        {
            throw VXExceptionHelper.CreateException(
                VXCoreErrors.HttpAdapterException, new InvalidOperationException(nameof(HttpError.Sunset)));
        }

        try
        {
            using var request = new HttpRequestMessage(method, url) { Content = createContent() };
            request.Options.Set(SharedHttp.ChecksRevocation, _checksCertificateRevocation);
            foreach (var (name, value) in headers ?? ReadOnlyDictionary<string, string>.Empty)
            {
                request.AddHeader(name, value);
            }

            return await _client!.SendAsync(request).ConfigureAwait(false);
        }
        catch (Exception e)
        {
            throw VXExceptionHelper.CreateException(VXCoreErrors.HttpAdapterException, e);
        }
    }
}
