using Outside.Phone;
using Outside;
using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Qdk.Services.Common;

namespace Quenza.Authentication.Impl;

/// <summary>Keeps the tokens where all apps of the device can see them. Nothing that goes wrong there reaches the caller.</summary>
public sealed class SsoTokenStoreAndroid : SsoTokenStoreBase
{
    private readonly JavaObject _controller = PlatformServices.Java.Bind("com.quenza.sso.SsoControllerNexo").New();
    private bool _isDisposed;

    public override IReadOnlyList<SsoTokenInfo>? Get()
    {
        if (!IsUsable("Get"))
        {
            return null;
        }

        var infos = new List<SsoTokenInfo>();
        Run("Get", () =>
        {
            var texts = _controller.Call<string[]>("get") ?? [];

            // The texts are what signs a player in, so only their number is told.
            Log<SsoTokenStoreAndroid>.Debug("native operation Get {0}", texts.Length);
            infos.AddRange(texts.Select(SsoTokenInfo.Parse).OfType<SsoTokenInfo>());
        });
        return infos;
    }

    public override void Save(SsoTokenInfo? ssoTokenInfo)
    {
        var checks = default(MultiPreconditions);
        checks.NotNull(ssoTokenInfo, "ssoTokenInfo");
        checks.False(_isDisposed, "isDisposed");
        if (checks.IsSuccessful)
        {
            Run("Save", () => _controller.Call("save", ssoTokenInfo!.ToJson().ToString()));
        }
        else
        {
            Log<SsoTokenStoreAndroid>.Trace("Save Error - Preconditions failure");
        }
    }

    public override void Delete(Qid userAccountId)
    {
        if (IsUsable("Delete"))
        {
            Run("Delete", () => _controller.Call("delete", userAccountId.Value));
        }
    }

    public override void DeleteAll()
    {
        if (IsUsable("DeleteAll"))
        {
            Run("DeleteAll", () => _controller.Call("deleteAll"));
        }
    }

    protected override void Dispose(bool disposing)
    {
        if (disposing && !_isDisposed)
        {
            _isDisposed = true;
            Run("Dispose", () => _controller.Call("close"));
        }
    }

    private static void Run(string operation, Action action)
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

    private bool IsUsable(string operation)
    {
        if (_isDisposed)
        {
            Log<SsoTokenStoreAndroid>.Trace($"{operation} Error - Disposed already");
        }

        return !_isDisposed;
    }
}
