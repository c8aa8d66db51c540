using Quenza.Core.JsonUtil;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.SignInWithApple;

/// <summary>A sign-in with Apple and the token that the identity service gave for it.</summary>
public sealed class SiwaQisLoginInfo
{
    private static readonly JsonMapping<SiwaQisLoginInfo> Form = new JsonMapping<SiwaQisLoginInfo>("SiwaQisLoginInfo", isWrittenByProgramOnly: true)
        .Custom(
            "loginInfo",
            static record => record.LoginInfo?.ToJson(),
            static (record, reader) => record.LoginInfo = SiwaLoginInfo.Parse(reader))
        .OptionalText("accessToken", static record => record.AccessToken, static (record, token) => record.AccessToken = token);

    public SiwaQisLoginInfo()
    {
    }

    public SiwaQisLoginInfo(SiwaLoginInfo loginInfo, string accessToken) => (LoginInfo, AccessToken) = (loginInfo, accessToken);

    public SiwaLoginInfo? LoginInfo { get; set; }

    public string? AccessToken { get; set; }

    public static SiwaQisLoginInfo? Parse(string? text) => Form.Read(text);

    public JsonFragment ToJson() => Form.Write(this);

    public override string ToString() => LoginInfo?.ToString() ?? "";
}
