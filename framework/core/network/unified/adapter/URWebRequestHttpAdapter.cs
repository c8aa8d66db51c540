/*
 * Gives URApiAdapter an HTTP adapter type of its own that adds no members;
 * NexoWebRequestHttpAdapter does the work with the given controller and timeout.
 */
using Vrelworks.Framework.Core.Coroutine;
using Vrelworks.Framework.Core.Network.Http;

namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Http;

/// <summary>Sends the HTTP requests of <see cref="Adapter.URApiAdapter"/>.</summary>
public interface IURWebRequestHttpAdapter : IHttpAdapter;

public class URWebRequestHttpAdapter(ICoroutineController coroutineController, float timeoutSeconds)
    : NexoWebRequestHttpAdapter(coroutineController, timeoutSeconds), IURWebRequestHttpAdapter;
