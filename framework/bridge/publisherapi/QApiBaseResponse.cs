using Vrelworks.Framework.Core.Network.UnifiedRestApi.Response;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>An answer of the publisher's web services that is its own result, without an envelope.</summary>
public abstract class QApiBaseResponse : URBaseResponse;
