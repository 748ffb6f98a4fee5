@echo off
rem Builds what changed and starts the game. "play --help" lists the options.
setlocal
cd /d "%~dp0" || exit /b 1
call :play %*
set code=%errorlevel%
rem Started by a double click, the window would close before anybody could read why.
if not %code%==0 echo %cmdcmdline% | find /i "%~nx0" >nul && pause
exit /b %code%

:play
set DOTNET_CLI_TELEMETRY_OPTOUT=1
set DOTNET_NOLOGO=1
set MSBUILDDISABLENODEREUSE=1
set UseSharedCompilation=false
where dotnet >nul 2>nul || (echo The .NET 10 SDK is needed: 'dotnet' was not found. It is at https://dotnet.microsoft.com/download & exit /b 1)
if not exist game\obj\project.assets.json echo getting the packages (some 350 MB to load, only once)
if not exist build\game echo building the game (a minute or two the first time)
dotnet publish game\Tavrin.Game.csproj -c Release -p:PublishDir=../build/game/ -v q --nologo -clp:ErrorsOnly || (echo The game could not be built. If packages could not be loaded: is there a network? Start again then, what is there stays. & exit /b 1)
if "%~1"=="--help" goto game
dotnet build content\builder\Tavrin.Content.csproj -c Release -v q --nologo -clp:ErrorsOnly || exit /b 1
set builder=content\builder\bin\Release\net10.0\Tavrin.Content.dll
if "%~1"=="--check" goto check
dotnet %builder% build
set code=%errorlevel%
if not exist build\content\packs.json (echo Without its content the game can't start. & exit /b 1)
if not %code%==0 echo some content could not be built; the game starts without it
rem The game plays music as it gets finished: on one core, beside it.
start "Tavrin's music" /b /low cmd /c "set DOTNET_PROCESSOR_COUNT=1& set DOTNET_gcConcurrent=0& set DOTNET_GCHeapHardLimit=0x18000000& dotnet %builder% late >nul 2>nul"
:game
dotnet build\game\Tavrin.Game.dll %*
exit /b %errorlevel%

:check
set code=0
dotnet %builder% check || set code=1
dotnet build\game\Tavrin.Game.dll --check || set code=1
exit /b %code%
