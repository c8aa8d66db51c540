using Outside.Phone;
using Outside;
using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Qdk.Services.Common;

namespace Quenza.Authentication.Impl;

/// <summary>
/// Stores tokens where all of the publisher's apps on an Android device can read them. Errors are logged but not reported.
/// </summary>
public sealed class SsoTokenStoreAndroid : SsoTokenStoreBase
{
    private readonly JavaObject _nativeStore = PlatformServices.Java.GetClass("com.quenza.sso.SsoControllerNexo").CreateObject();
    private bool _isDisposed;

    public override IReadOnlyList<SsoTokenInfo>? Get()
    {
        if (!CheckNotDisposed("Get"))
        {
            return null;
        }

        var tokenInfos = new List<SsoTokenInfo>();
        RunSafely("Get", () =>
        {
            var tokenTexts = _nativeStore.Call<string[]>("get") ?? [];

            // The tokens are secret, so only their number is logged.
            Log<SsoTokenStoreAndroid>.Debug("native operation Get {0}", tokenTexts.Length);
            tokenInfos.AddRange(tokenTexts.Select(SsoTokenInfo.Parse).OfType<SsoTokenInfo>());
        });
        return tokenInfos;
    }

    public override void Save(SsoTokenInfo? ssoTokenInfo)
    {
        var checks = default(MultiPreconditions);
        checks.NotNull(ssoTokenInfo, nameof(ssoTokenInfo));
        checks.False(_isDisposed, "isDisposed");
        if (checks.IsSuccessful)
        {
            RunSafely("Save", () => _nativeStore.Call("save", ssoTokenInfo!.ToJson().ToString()));
        }
        else
        {
            Log<SsoTokenStoreAndroid>.Trace("Save Error - Preconditions failure");
        }
    }

    public override void Delete(Qid userAccountId)
    {
        if (CheckNotDisposed("Delete"))
        {
            RunSafely("Delete", () => _nativeStore.Call("delete", userAccountId.Value));
        }
    }

    public override void DeleteAll()
    {
        if (CheckNotDisposed("DeleteAll"))
        {
            RunSafely("DeleteAll", () => _nativeStore.Call("deleteAll"));
        }
    }

    protected override void Dispose(bool disposing)
    {
        if (disposing && !_isDisposed)
        {
            _isDisposed = true;
            RunSafely("Dispose", () => _nativeStore.Call("close"));
        }
    }

    private static void RunSafely(string operation, Action action)
    {
        try
        {
            action();
        }
        catch (Exception e)
        {
            Log<SsoTokenStoreAndroid>.Error(e, $"native operation failed during {operation}");
        }
    }

    private bool CheckNotDisposed(string operation)
    {
        if (!_isDisposed)
        {
            return true;
        }

        Log<SsoTokenStoreAndroid>.Trace($"{operation} Error - Disposed already");
        return false;
    }
}
