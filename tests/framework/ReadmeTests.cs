/*
 * Runs the README's example of a REST client against a prepared server response, and checks that
 * the README still contains the example. A call passes from the weather service to its client,
 * which sends the request object with GET and turns the JSON answer into the response object. The
 * nested types are the example itself, so a change to them usually needs the same change in the
 * README.
 */
using Framework.Tests.Network;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Internal;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request.Attributes;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Response;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Core.Services.Utils;
using Xunit;

namespace Framework.Tests;

/// <summary>Compiles and tests the examples of the framework's README.</summary>
public sealed class ReadmeTests : NetworkTest
{
    [Fact]
    public void TheExampleClientReturnsTheWeather()
    {
        ServerResponse = (200, """{"rain":3}""");
        var weather = ServiceUtils.LoadDependency<IWeatherService, WeatherService>();
        Assert.Equal(3, WaitFor(weather.GetWeather("green valley")).Rain);
        // The space in the valley's name must arrive escaped as %20.
        Assert.Equal(["GET https://weather.vrelworks.example/v1/green%20valley||"], ReceivedRequests);
    }

    [Fact]
    public void TheReadmeContainsThisExample() => Assert.Empty(ReadmeExamples.FindMissing("../../framework/README.md"));

    /// <summary>Provides the weather on the farms.</summary>
    public interface IWeatherService : IService
    {
        Task<WeatherResponse> GetWeather(string valley);
    }

    public sealed class WeatherService : AbstractService, IWeatherService
    {
        private readonly WeatherClient _client = new();

        public void Awake()
        {
        }

        public void Start()
        {
        }

        public void Destroy()
        {
        }

        public Task<WeatherResponse> GetWeather(string valley) => _client.Send(new WeatherRequest { Valley = valley });
    }

    public sealed class WeatherRequest : URBaseRequest
    {
        public override string BaseUrl => "https://weather.vrelworks.example";

        /// <summary>
        /// This is not an interpolated string: the placeholder stays in the text and is replaced by
        /// the value of the property whose attribute has the same name, so both names must match.
        /// </summary>
        public override string UrlPath => "/v1/${valley}";

        [URIncompleteUrlParameter("valley")]
        public string? Valley { get; set; }
    }

    public sealed class WeatherResponse : URBaseResponse
    {
        /// <summary>
        /// Filled from the lowercase "rain" of the JSON answer.
        /// </summary>
        public int Rain { get; set; }
    }

    internal sealed class WeatherClient : URApiInternalAbstract
    {
        public Task<WeatherResponse> Send(WeatherRequest request) => GetAsync<WeatherRequest, WeatherResponse>(request);
    }
}
