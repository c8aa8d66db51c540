using Vrelworks.Framework.Core.Network.UnifiedRestApi.Response;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Base class of responses from the publisher's web services that contain the result directly, without an envelope.</summary>
public abstract class QApiBaseResponse : URBaseResponse;
