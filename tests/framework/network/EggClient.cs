/*
 * Defines a small example service for tests of the REST client framework: requests, an order as
 * the body, a response, a token and the client itself. The request classes describe the address,
 * headers and query through attributes on their members. The client exposes the generic methods of
 * its base class with these types filled in, once with tasks and once with callbacks. The body and
 * the response also bring their own validation rules.
 */
using Newtonsoft.Json;
using Vrelworks.Framework.Core.Chrono;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Adapter;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Common;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Internal;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Jwt;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Objects;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request.Attributes;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Response;

namespace Framework.Tests.Network;

/// <summary>Base class of requests to a small example service, whose client is <see cref="EggClient"/>.</summary>
internal abstract class FarmRequest : URBaseRequest
{
    /// <summary>Is not sent, because only properties become headers.</summary>
    [URHeaderParameter("from-field")]
    public string Field = "never";

    public override string BaseUrl => "https://farm.example";

    /// <summary>
    /// This property is meant for the placeholder in the path and also for the headers. It is
    /// virtual so that a derived request can override it.
    /// </summary>
    [URIncompleteUrlParameter("farm", includeInHeaders: true)]
    public virtual string? Farm { get; set; } = "hill";

    /// <summary>Is sent although it is private.</summary>
    [URHeaderParameter("secret-of-the-base")]
    private string Hidden => "egg";
}

internal sealed class EggRequest : FarmRequest
{
    public string ServiceUrl { get; set; } = "https://farm.example";

    /// <summary>
    /// The placeholder has the same name as the parameter of the Farm property: with the farm
    /// "hill" the path is "/hill/eggs".
    /// </summary>
    public string Path { get; set; } = "/${farm}/eggs";

    /// <summary>
    /// Makes the address of the base class changeable, so a test can direct a single request
    /// elsewhere.
    /// </summary>
    public override string BaseUrl => ServiceUrl;

    public override string UrlPath => Path;

    /// <summary>
    /// The override repeats no attribute, so its role as a URL parameter is declared only on the
    /// property of the base class.
    /// </summary>
    public override string? Farm { get; set; } = "hill";

    [URUrlQueryParameter("colour")]
    public string? Colour { get; set; }

    /// <summary>
    /// Has three states: true, false, and null for a value that was not given.
    /// </summary>
    [URUrlQueryParameter("fresh", includeInHeaders: true)]
    public bool? IsFresh { get; set; }
}

internal sealed class EggOrder : URBaseObject
{
    [JsonProperty("count")]
    public int Count { get; set; }

    /// <summary>
    /// Is set when the order is created, not when it is sent.
    /// </summary>
    [JsonProperty("requestTimestamp")]
    public long Time { get; set; } = DateTimeUtils.GetCurrentEpochSeconds();

    /// <summary>
    /// The JSON name differs from the property name. The value is null until it is assigned.
    /// </summary>
    [JsonProperty("header")]
    public string? Signature { get; set; }

    /// <summary>
    /// An order needs at least one egg: 1 is valid, while 0 and negative counts give the message
    /// "No eggs."
    /// </summary>
    public override bool Validate(out string? errorMessage)
    {
        errorMessage = Count > 0 ? null : "No eggs.";
        return Count > 0;
    }
}

internal sealed class EggResponse : URBaseResponse
{
    [JsonProperty("eggs")]
    public int Eggs { get; set; }

    /// <summary>
    /// Zero eggs are valid here, unlike in an order. A response without this field also passes,
    /// because the number then keeps its default value 0. Only negative numbers are refused.
    /// </summary>
    public override bool Validate(out string? errorMessage)
    {
        errorMessage = Eggs >= 0 ? null : "Too few.";
        return Eggs >= 0;
    }
}

internal sealed class EggToken : JwtTokenAbstract
{
    public EggToken()
    {
    }

    public EggToken(string token, VDateTime createdAt)
        : base(token, createdAt)
    {
    }

    /// <summary>
    /// Equals 24 hours, counted in seconds.
    /// </summary>
    public override float LifeTimeInSeconds => 86_400;
}

internal sealed class EggClient : URApiInternalAbstract
{
    public Task<EggResponse> Fetch(EggRequest request, IURApiLifecycle? lifecycle = null) =>
        GetAsync<EggRequest, EggResponse>(request, lifecycle);

    /// <summary>
    /// The request type is given only as a type argument, so callers cannot change the address or
    /// the farm. The count is not checked here, so a test can pass 0 to create an order that its
    /// own validation refuses.
    /// </summary>
    public Task<EggResponse> Order(
        int count,
        URRequestOptionsFlags options = URRequestOptionsFlags.None,
        JwtTokenAbstract? token = null,
        IURApiLifecycle? lifecycle = null) =>
        PostAsync<EggRequest, EggResponse, EggOrder>(new EggOrder { Count = count }, options, token, lifecycleHandler: lifecycle);

    /// <summary>
    /// Sends raw bytes instead of an object, so no validation like that of EggOrder applies to the
    /// body. The result arrives through one of the callbacks, both of which may be null.
    /// </summary>
    public void Put(byte[] data, Action<EggResponse>? onSuccess, Action<URApiError>? onFail) =>
        Put<EggRequest, EggResponse>(data, onSuccess, onFail);
}
