using Quenza.Core.JsonUtil;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.SignInWithApple;

/// <summary>A sign-in with Apple and the token that the identity service issued for it.</summary>
public sealed class SiwaQisLoginInfo
{
    private static readonly JsonMapping<SiwaQisLoginInfo> Serializer = new JsonMapping<SiwaQisLoginInfo>(
        "SiwaQisLoginInfo", isWrittenByProgramOnly: true)
        .Custom(
            "loginInfo",
            static record => record.LoginInfo?.ToJson(),
            static (record, reader) => record.LoginInfo = SiwaLoginInfo.Parse(reader))
        .OptionalText("accessToken", static record => record.AccessToken, static (record, token) => record.AccessToken = token);

    public SiwaQisLoginInfo()
    {
    }

    public SiwaQisLoginInfo(SiwaLoginInfo loginInfo, string accessToken)
    {
        LoginInfo = loginInfo;
        AccessToken = accessToken;
    }

    public SiwaLoginInfo? LoginInfo { get; set; }

    public string? AccessToken { get; set; }

    public static SiwaQisLoginInfo? Parse(string? text) => Serializer.Read(text);

    public JsonFragment ToJson() => Serializer.Write(this);

    public override string ToString() => LoginInfo?.ToString() ?? "";
}
