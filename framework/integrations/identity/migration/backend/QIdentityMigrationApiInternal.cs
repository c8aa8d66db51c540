using Vrelworks.Framework.Core.Network.UnifiedRestApi.Adapter;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Internal;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Reads and updates the player's IDs on other networks, which are stored in the studio's backend.</summary>
public class QIdentityMigrationApiInternal(string sharedSecret) : URApiInternalAbstract
{
    private readonly QIdentityMigrationApiLifecycle _lifecycle = new(sharedSecret);

    public void GetUserAuthentications(
        VPostGetUserAuthenticationsRequestData requestData,
        Action<VPostGetUserAuthenticationsResponse>? onSuccess,
        Action<URApiError>? onFail) =>
        Post<VPostGetUserAuthenticationsRequest, VPostGetUserAuthenticationsResponse, VPostGetUserAuthenticationsRequestData>(
            requestData, onSuccess, onFail, lifecycleHandler: _lifecycle);

    public void SaveUserAuthentications(
        VPostSaveUserAuthenticationsRequestData requestData,
        Action<VPostSaveUserAuthenticationsResponse>? onSuccess,
        Action<URApiError>? onFail) =>
        Post<VPostSaveUserAuthenticationsRequest, VPostSaveUserAuthenticationsResponse, VPostSaveUserAuthenticationsRequestData>(
            requestData, onSuccess, onFail, lifecycleHandler: _lifecycle);

    protected override IURApiLifecycle GetDefaultApiLifecycle() => _lifecycle;
}
